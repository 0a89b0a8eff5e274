import { parseArgs } from 'node:util';
import { startService } from './server';

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '0' },
    data: { type: 'string' },
    code: { type: 'string' },
  },
});

const service = await startService({
  port: Number(values.port),
  dataDirectory: values.data,
  settings: values.code ? { fixedCode: values.code } : {},
});
console.log(JSON.stringify({ address: service.address }));

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => void service.close().then(() => process.exit(0)));
}

import { parseArgs } from 'node:util';
import { startService } from './server';
import { defaultSettings } from './settings';

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '0' },
    data: { type: 'string' },
    /** Signs any phone in, instead of a fresh code for each. */
    code: { type: 'string', default: '' },
    /** No splash picture and no pop-ups, and every start is the first unless `remember` says otherwise. */
    quiet: { type: 'boolean', default: false },
    remember: { type: 'boolean' },
  },
});

const service = await startService({
  port: Number(values.port),
  dataDirectory: values.data,
  remembers: values.remember ?? !values.quiet,
  settings: {
    fixedCode: values.code,
    quiet: values.quiet,
    sendText(phone, text) {
      defaultSettings.sendText(phone, text);
      process.send?.({ text });
    },
  },
});
console.log(JSON.stringify({ address: service.address }));

const stop = () => void service.close().then(() => process.exit(0));
process.once('SIGINT', stop);
process.once('SIGTERM', stop);
// Whoever started this program is gone.
process.once('disconnect', stop);

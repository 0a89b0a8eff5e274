import { parseArgs } from 'node:util';
import { startService } from './server';

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '0' },
    data: { type: 'string' },
    /**
     * For tests, which change the world as they need it: no splash picture and no pop-ups, 2468 signs any phone in,
     * and every start is the first unless `remember` says otherwise.
     */
    test: { type: 'boolean', default: false },
    remember: { type: 'boolean' },
  },
});

const service = await startService({
  port: Number(values.port),
  dataDirectory: values.data,
  remembers: values.remember ?? !values.test,
  control: values.test,
  // Others can read a program's arguments, but not this.
  key: process.env.LUMACAST_SERVICE_KEY,
  settings: { fixedCode: values.test ? '2468' : '', quiet: values.test },
});
console.log(JSON.stringify({ address: service.address }));

let isEnding = false;
/** A terminal and whoever started this program both ask for it; the last word is written once. */
const stop = async () => {
  if (isEnding) return;
  isEnding = true;
  await service.close();
  process.exit(0);
};
process.on('SIGINT', stop);
process.on('SIGTERM', stop);
// Whoever started this program is gone.
process.on('disconnect', stop);

import { buildHost } from '../../tools/build.mjs';

/** Worker threads and child processes cannot load TypeScript, so tests run their bundles. */
export default buildHost;

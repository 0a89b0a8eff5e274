/** Threads run from their bundles, also when tests run this very source. */
export function bundleOf(worker: string): URL {
  const here = import.meta.url;
  const source = here.indexOf('/src/platform/host/');
  const host = source === -1 ? here.slice(0, here.lastIndexOf('/host/')) : `${here.slice(0, source)}/dist`;
  return new URL(`${host}/host/workers/${worker}.js`);
}

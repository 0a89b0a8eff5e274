/**
 * Gives the light entry of hls.js the types of the whole package.
 */
declare module 'hls.js/light' {
  export * from 'hls.js';
  export { default } from 'hls.js';
}

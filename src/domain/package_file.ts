/**
 * An application package: one line of JSON and then its content. The line names the application, the key that
 * signed it (DER, Base64) and the signature over what `signedText` makes.
 */
export interface PackageHead {
  packageName: string;
  version: string;
  key: string;
  signature: string;
}

/** What the signature covers; `digest` is the SHA-256 of the content in hex. */
export const signedText = (packageName: string, version: string, digest: string): string =>
  JSON.stringify([packageName, version, digest]);

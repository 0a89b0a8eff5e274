/** An answer with a code other than 1 and the text that people read. */
export class Refusal extends Error {
  constructor(
    readonly code: number,
    text: string,
    readonly data: object = {},
  ) {
    super(text);
  }
}

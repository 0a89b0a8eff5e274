/** A length of the design in page pixels. The rule is that of `--dp` in the tokens. */
export const dp = (length: number): number =>
  typeof window === 'undefined' || window.innerWidth >= 600 ? length : (length * window.innerWidth) / 393;

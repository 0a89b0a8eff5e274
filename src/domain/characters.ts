const segmenter = new Intl.Segmenter('zh', { granularity: 'grapheme' });

/** What a person sees as one character each: an emoji or a combined letter is one. */
export const charactersOf = (text: string): string[] => Array.from(segmenter.segment(text), ({ segment }) => segment);

/** How many characters a person sees. */
export function countCharacters(text: string): number {
  let count = 0;
  for (const _ of segmenter.segment(text)) count++;
  return count;
}

export function cutCharacters(text: string, most: number): string {
  if (text.length <= most) return text;
  let count = 0;
  for (const { index } of segmenter.segment(text)) if (count++ === most) return text.slice(0, index);
  return text;
}

/** Keeps the first characters of a text, and says that there were more. */
export function cutText(text: string, most: number, more = '...'): string {
  const beginning = cutCharacters(text, most);
  return beginning === text ? text : beginning + more;
}

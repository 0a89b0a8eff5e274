/** The tags of some works with the number of works behind each, the most used first. */
export function countTags(works: readonly { tags: string[] }[]): [tag: string, count: number][] {
  const counts = new Map<string, number>();
  for (const tag of works.flatMap((each) => each.tags)) counts.set(tag, (counts.get(tag) ?? 0) + 1);
  return [...counts].sort((a, b) => b[1] - a[1]);
}

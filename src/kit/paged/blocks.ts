type Key = string | number;

/** Rows that are laid out and drawn together: from `start` to before `end`. */
export interface Block {
  id: number;
  start: number;
  end: number;
}

/**
 * Puts rows into blocks of about this size. Each stays in the block that it was in, whatever comes or goes before it:
 * a row in another block would be drawn anew.
 */
export function blocksOf(keys: readonly Key[], size: number, before: ReadonlyMap<Key, number> = new Map()): Block[] {
  const former = new Set(before.values());
  const kept = new Map<number, number>();
  for (const key of keys) {
    const id = before.get(key);
    if (id !== undefined) kept.set(id, (kept.get(id) ?? 0) + 1);
  }
  const free = [...former].filter((id) => !kept.has(id));
  let next = Math.max(-1, ...former) + 1;
  const begun = new Set<number>();
  const blocks: Block[] = [];
  keys.forEach((key, at) => {
    const last = blocks.at(-1);
    const own = before.get(key);
    const following = at + 1 < keys.length ? before.get(keys[at + 1]!) : undefined;
    // One that has left the others of its block leaves the block to them.
    const begins = own !== undefined && !begun.has(own) && (following === own || kept.get(own) === 1);
    // One that comes between two of a block does not part them.
    const isBetween = last !== undefined && following === last.id;
    if (last && (own === last.id || (!begins && (isBetween || last.end - last.start < size)))) {
      last.end = at + 1;
      return;
    }
    const id = begins ? own : (free.shift() ?? next++);
    begun.add(id);
    blocks.push({ id, start: at, end: at + 1 });
  });
  return blocks;
}

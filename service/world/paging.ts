/** One page of a list that is already in its order; the cursor is the position reached, 0 at the start. */
export function pageAt<T>(items: readonly T[], position: number, size: number): { rows: T[]; last_id: number } {
  const from = Math.max(0, position);
  const rows = items.slice(from, from + size);
  return { rows, last_id: rows.length > 0 ? from + rows.length : 0 };
}

/** One page of a newest-first list whose rows come and go; the cursor is the last row's own number. */
export function pageBelow<T>(
  items: readonly T[],
  lastId: number,
  size: number,
  numberOf: (item: T) => number,
): { rows: T[]; last_id: number } {
  const start = lastId > 0 ? items.findIndex((item) => numberOf(item) < lastId) : 0;
  const rows = start < 0 ? [] : items.slice(start, start + size);
  return { rows, last_id: rows.length > 0 ? numberOf(rows.at(-1)!) : 0 };
}

/** One page of a list that clients ask for by page number from 1. */
export function pageNumber<T>(items: readonly T[], page: number, size: number) {
  const from = (Math.max(1, page) - 1) * size;
  return { rows: items.slice(from, from + size), total: items.length, has_more: from + size < items.length };
}

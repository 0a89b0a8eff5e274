/** "2026-03-05T08:07:06.123" in local time */
export function localTimestamp(time = Date.now()): string {
  const offset = new Date(time).getTimezoneOffset() * 60_000;
  return new Date(time - offset).toISOString().slice(0, -1);
}

/** Ids are made of the clock: its milliseconds, then the last four digits of them. */
export function clockId(prefix: string): string {
  const time = String(Date.now());
  return `${prefix}-${time}-${time.slice(-4)}`;
}

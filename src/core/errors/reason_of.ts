/** What an error says to people: words written for them, never those of the engine. */
export function reasonOf(error: unknown, otherwise = '未知原因'): string {
  const text = error instanceof Error ? error.message.trim() : '';
  return /[\u4e00-\u9fff]/.test(text) ? text : otherwise;
}

/** What an action says when it failed, with the reason where there is one. */
export const withReason = (failure: string, reason: string | undefined): string =>
  reason ? `${failure}，${reason}` : failure;

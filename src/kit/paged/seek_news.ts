/** So many pages in a row may bring nothing new. */
export const mostInVain = 5;

/**
 * Loads page after page while they bring nothing new. What always promises more isn't believed for ever: after a few
 * pages in vain somebody has to ask for others.
 */
export async function seekNews<Page>(
  load: () => Promise<Page>,
  /** This page brought nothing new, others follow it, and somebody still waits for them. */
  isInVain: (page: Page) => boolean,
): Promise<{ page: Page; rests: boolean }> {
  for (let pages = 1; ; pages++) {
    const page = await load();
    if (!isInVain(page)) return { page, rests: false };
    if (pages === mostInVain) return { page, rests: true };
  }
}

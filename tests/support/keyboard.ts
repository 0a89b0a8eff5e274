import type { Page } from '@playwright/test';

/** Types with a finger on the phone's own keyboard, which it turns to the face that has the key. */
export async function typeOnPhone(page: Page, text: string): Promise<void> {
  const keyboard = page.getByTestId('soft-keyboard');
  const key = (label: string) => keyboard.locator(`[data-key=${JSON.stringify(label)}]`);
  await key('收起键盘').tap({ trial: true });
  for (const letter of text) {
    const label = letter.toLowerCase();
    for (const face of ['ABC', '123', '#+=']) {
      if ((await key(label).count()) > 0) break;
      if ((await key(face).count()) > 0) await key(face).tap();
    }
    // A key shows what it writes.
    if (letter !== label && (await key(label).locator(`[data-text="${letter}"]`).count()) === 0)
      await key('大写').tap();
    await key(label).tap();
  }
}

/*
 * Reads the browser's accessibility tree for each listed page and fails with the roles of the
 * pressable nodes that have no name.
 */
import { expect, test } from './kit';

const pages = [
  ...['cards', 'long_list', 'motion', 'words', 'controls', 'fields', 'states', 'money', 'gallery'],
  ...['tabs', 'dialogs', 'advertising'],
];
const pressed = new Set(['button', 'link', 'textbox', 'searchbox', 'switch', 'radio', 'tab', 'checkbox']);

test('a screen reader finds a name on everything that can be pressed', async ({ page, open, context }) => {
  const reader = await context.newCDPSession(page);
  for (const name of pages) {
    await open(name);
    // The tree is a snapshot, so something must be drawn before it is taken.
    await expect(page.getByRole('button').first()).toBeVisible();
    const { nodes } = await reader.send('Accessibility.getFullAXTree');
    const found = nodes.filter((node) => !node.ignored && pressed.has(String(node.role?.value)));
    // Keeps a page with hardly anything to press from passing unnoticed.
    expect(found.length, name).toBeGreaterThan(1);
    expect(
      found.filter((node) => !node.name?.value).map((node) => node.role?.value),
      name,
    ).toEqual([]);
  }
});

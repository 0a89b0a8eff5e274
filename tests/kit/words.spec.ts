/*
 * Tests the text field that shows emoji as pictures while its value holds codes such as [12]. The
 * page prints that value as JSON in an element of its own, so each step can compare what is seen
 * in the field with what would be sent. Keys, clipboard, input method and emoji grid all change
 * the same value, and the steps of a test build on one another.
 */
import { expect, test } from './kit';

test('a field shows emoji as pictures and keeps their codes', async ({ page, open, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await open('words');
  const field = page.getByRole('textbox');
  // In JSON a line break is written as the two characters \n, so it survives the comparison, which
  // otherwise folds white space.
  const value = (text: string) => expect(page.getByTestId('value')).toHaveText(JSON.stringify(text));
  const press = (name: string) => page.getByRole('button', { name, exact: true }).tap();

  await value('好看[12]！');
  await expect(field.getByRole('img')).toHaveAttribute('alt', '喜欢');
  await field.tap();
  await page.keyboard.press('End');
  await page.keyboard.type('ab');
  // The caret now stands between a and b, so the emoji and the X after it must both land there:
  // a[67]Xb.
  await page.keyboard.press('ArrowLeft');
  await press('爱心');
  await page.keyboard.type('X');
  await value('好看[12]！a[67]Xb');
  await page.keyboard.press('Backspace');
  // The first Backspace took the X; this one takes the whole code [67], which counts as a single
  // character to the user.
  await page.keyboard.press('Backspace');
  await value('好看[12]！ab');
  // A single undo brings back what both Backspaces removed.
  await page.keyboard.press('Control+z');
  await value('好看[12]！a[67]Xb');

  await page.keyboard.press('Control+a');
  await page.keyboard.press('Control+x');
  await value('');
  await expect(field).toHaveAttribute('data-empty', 'true');
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('好看[12]！a[67]Xb');
  await page.evaluate(() => navigator.clipboard.writeText('<img src=x onerror=alert(1)>[5]'));
  await page.keyboard.press('Control+v');
  await value('<img src=x onerror=alert(1)>[5]');
  // The one picture belongs to [5]; the pasted markup has remained plain text and made no element.
  await expect(field.getByRole('img')).toHaveCount(1);
});

test('an input method composes undisturbed, and the limit holds', async ({ page, open, context }) => {
  await open('words');
  const field = page.getByRole('textbox');
  const value = (text: string) => expect(page.getByTestId('value')).toHaveText(JSON.stringify(text));
  await field.tap();
  await page.keyboard.press('Control+a');
  await page.keyboard.press('Delete');
  // Composition events come from the input method and not from keys, so they are sent through the
  // browser's debugging protocol.
  const keys = await context.newCDPSession(page);
  for (const text of ['n', 'ni', '你h', '你好'])
    await keys.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length });
  await expect(field).toHaveText('你好');
  await expect(field).toHaveAttribute('data-empty', 'false');
  // Whoever sends it now has chosen no word.
  await value('你好');
  // Committing replaces the composed text; were it added, the value would hold the word twice.
  await keys.send('Input.insertText', { text: '你好' });
  await value('你好');
  await page.keyboard.press('Control+a');
  await keys.send('Input.insertText', { text: '第一行\n第二行' });
  await value('第一行\n第二行');
  await page.keyboard.press('Control+a');
  await page.keyboard.type('你好');
  await page.keyboard.press('Enter');
  await page.keyboard.type('x'.repeat(50));
  // The limit is 40 characters: two for the word, one for the line break, and 37 of the 50 typed.
  await value(`你好\n${'x'.repeat(37)}`);
  // What was refused is nothing to come back to.
  await page.keyboard.press('Control+z');
  await value('你好');
  await page.keyboard.press('Control+Shift+z');
  await value(`你好\n${'x'.repeat(37)}`);

  await page.getByRole('button', { name: '表情', exact: true }).tap();
  const grid = page.getByRole('region', { name: '表情', exact: true });
  await expect(grid.getByRole('button')).toHaveCount(113);
  await page.getByRole('button', { name: '发送' }).tap();
  await grid.getByRole('button', { name: '发财' }).tap();
  await grid.getByRole('button', { name: '微笑', exact: true }).tap();
  // The value starts with the first emoji, so sending has emptied the field before.
  await value('[22][1]');
});

test('the field stays where it is while emoji and keys take turns', async ({ page, open }) => {
  await open('words');
  await page.getByRole('textbox').tap();
  await expect(page.getByTestId('soft-keyboard')).toBeVisible();
  // The keyboard's rise must be over, or its movement would be counted as sway.
  await page.evaluate(() => Promise.all(document.getAnimations().map(({ finished }) => finished)));
  /** How far it moves in the half second after a touch. */
  const sway = async (button: string) => {
    // The promise is not awaited here, as it ends only after the tap that follows; sway returns it
    // once the tap is done.
    const places = page.evaluate(async () => {
      const found: number[] = [];
      const field = document.querySelector('[role="textbox"]')!;
      // Listening in the capture phase starts the clock before the handlers of the button itself
      // run.
      await new Promise((touched) => addEventListener('click', touched, { once: true, capture: true }));
      const began = performance.now();
      while (performance.now() - began < 500) {
        found.push(field.getBoundingClientRect().top);
        await new Promise(requestAnimationFrame);
      }
      // The distance between the highest and the lowest place also catches a field that jumps and
      // comes back.
      return Math.max(...found) - Math.min(...found);
    });
    await page.getByRole('button', { name: button, exact: true }).tap();
    return places;
  };
  expect(await sway('表情')).toBeLessThan(8);
  await expect(page.getByRole('region', { name: '表情', exact: true })).toBeVisible();
  expect(await sway('键盘')).toBeLessThan(8);
});

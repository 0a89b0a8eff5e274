/*
 * Writes into the client's fields as an input method does, through the browser's debugging
 * protocol, and checks text and caret while letters are composed and after the word is chosen.
 * Writer does the typing and reads the field; tryField takes one field from empty to full, and
 * tryFields does so for each writable field of the top layer. They gather problems as text instead
 * of stopping at the first, so one run names every field that fails.
 */
import type { CDPSession, Locator, Page } from '@playwright/test';
import { expect, test } from './support/client';
import { settled } from './support/page_check';
import { argumentsFor } from './support/route_arguments';
import { signIn } from './support/sign_in';

/** Longer than any field that has an end. */
const far = 3000;

/** Somebody who writes with an input method, as everybody here does. */
class Writer {
  /**
   * Private, so that a Writer comes only from at, which gives the field the focus first: the
   * session types into whatever has the focus, not into a given element.
   */
  private constructor(
    private readonly field: Locator,
    private readonly keys: CDPSession,
  ) {}

  static async at(field: Locator): Promise<Writer> {
    await field.focus();
    return new Writer(field, await field.page().context().newCDPSession(field.page()));
  }

  /** The text with "|" where the caret stands; "?" in front of it says that the hint is still seen. */
  look(): Promise<string> {
    return this.field.evaluate((field: HTMLInputElement) => {
      if (!field.isContentEditable)
        return `${field.value.slice(0, field.selectionEnd!)}|${field.value.slice(field.selectionEnd!)}`;
      // Works on a copy, so the real selection stays. Stretched back to the field's start, the
      // copy holds the text before the caret, and its length is the caret's place.
      const before = document.getSelection()!.getRangeAt(0).cloneRange();
      before.setStart(field, 0);
      const text = field.textContent!;
      const at = before.toString().length;
      // No wanted text has a "?", so a hint still shown over written text is reported as a
      // difference.
      const hint = field.dataset.empty === 'true' ? '?' : '';
      return `${text === '' ? '' : hint}${text.slice(0, at)}|${text.slice(at)}`;
    });
  }

  /** Letters, and then the word that they are chosen for. Tells what stood there before the choice. */
  async compose(letters: string, word: string): Promise<string> {
    // Sends s, sh, shu and so on, each replacing the one before, as the letters grow under
    // somebody's fingers. The insert afterwards puts the word in their place.
    for (let end = 1; end <= letters.length; end++)
      await this.keys.send('Input.imeSetComposition', {
        text: letters.slice(0, end),
        selectionStart: end,
        selectionEnd: end,
      });
    const meanwhile = await this.look();
    await this.insert(word);
    return meanwhile;
  }

  async insert(text: string): Promise<void> {
    await this.keys.send('Input.insertText', { text });
  }

  async press(key: string, times = 1): Promise<void> {
    for (let time = 0; time < times; time++) await this.field.press(key);
  }

  async empty(): Promise<void> {
    await this.press('Control+a');
    await this.press('Delete');
  }
}

/** What is wrong with writing into this field. */
async function tryField(field: Locator): Promise<string[]> {
  const writer = await Writer.at(field);
  const problems: string[] = [];
  const found = (when: string, now: string, wanted: string) => {
    // A number is shown in groups.
    const [is, should] = [now, wanted].map((text) => text.replaceAll(' ', ''));
    if (is !== should) problems.push(`${when}: ${shortened(is!)} instead of ${shortened(should!)}`);
  };
  await writer.empty();
  // Some take only letters, or digits.
  let word = '';
  // A field for digits drops 霜 and X and is empty again, so 1 is the word for all that follows.
  // The letters being composed have to be seen in any case.
  for (word of ['霜', 'X', '1']) {
    found('composing in the empty field', await writer.compose('shuang', word), 'shuang|');
    if ((await writer.look()) !== '|') break;
  }
  found('the first word', await writer.look(), `${word}|`);
  await writer.insert(word);
  // With 霜 this goes from 霜|霜 over 霜shuang|霜 to 霜霜|霜.
  await writer.press('ArrowLeft');
  found('composing in the middle', await writer.compose('shuang', word), `${word}shuang|${word}`);
  found('a word in the middle', await writer.look(), `${word}${word}|${word}`);
  if ((await field.getAttribute('autocomplete')) === 'one-time-code') return problems;

  const size = async () => (await writer.look()).replace(/[| ]/g, '').length;
  await writer.insert(word.repeat(far));
  let longest = await size();
  // A sum that is far too long is refused as a whole.
  for (let last = 0; longest < far && longest !== last; longest = await size()) {
    last = longest;
    await writer.insert(word);
  }
  // The words from before come on top of the 3000, so a field without an end has more than that,
  // and there is no last place to try.
  if (longest > far) return problems;
  // With a limit of 10 the text is now 6|2. Composing may pass the limit for a while, 6 + 6 + 2
  // letters, and the chosen word makes it 7|2.
  await writer.press('Backspace', 2);
  await writer.press('ArrowLeft');
  const [before, after] = (await writer.look()).split('|');
  found('composing with two places left', await writer.compose('shuang', word), `${before}shuang|${after}`);
  found('a word with two places left', await writer.look(), `${before}${word}|${after}`);
  await writer.insert(word);
  const full = await writer.look();
  found('the last place', String(await size()), String(longest));
  // In a full field the letters are still shown, but the word is refused, and text and caret have
  // to be as before.
  found('composing in the full field', await writer.compose('shuang', word), full.replace('|', 'shuang|'));
  found('a word in the full field', await writer.look(), full);
  return problems;
}

/**
 * Ten or more of the same character become one with a count, 霜×3000, so that a message can be
 * read; nine stay as they are.
 */
const shortened = (text: string) => text.replace(/(.)\1{9,}/gu, (all, one) => `${one}×${all.length}`);

/** Every field that the person sees on the layer on top. */
async function tryFields(page: Page, name: string): Promise<string[]> {
  const fields = page.locator('[data-entry]').last().locator('input, textarea, [contenteditable]');
  const problems: string[] = [];
  for (const field of await fields.all()) {
    // Leaves out what a person cannot write into, such as hidden, locked or inert fields.
    const isWritten = await field.evaluate(
      (one: HTMLInputElement) =>
        one.checkVisibility() && !one.disabled && !one.readOnly && one.type !== 'checkbox' && !one.closest('[inert]'),
    );
    if (!isWritten) continue;
    const label = await field.getAttribute('aria-label');
    for (const problem of await tryField(field)) problems.push(`${name} ${label}: ${problem}`);
  }
  return problems;
}

test('words are composed in every field of every page', async ({ client, page, phone, service }) => {
  test.setTimeout(300_000);
  await client.openHome(page);
  const given = await argumentsFor(service);
  await signIn(page, phone, 'author');
  const problems: string[] = [];
  for (const name of await phone.routes()) {
    if (['/', '/ad', '/index', '/index2'].includes(name)) continue;
    await phone.open(name, given[name]);
    // The list of fields is taken at once and without waiting, so the page has to be at rest or
    // late fields would be missed.
    await settled(page);
    problems.push(...(await tryFields(page, name)));
    await phone.home();
  }
  expect(problems).toEqual([]);
});

test('a code that is composed ends as the code', async ({ client, page, phone }) => {
  await client.openHome(page);
  await phone.open('/my/redeem');
  const writer = await Writer.at(page.getByRole('textbox', { name: '兑换码' }));
  expect(await writer.compose('yu fan', 'yu fan')).toBe('yu fan|');
  // The blank may stand while the code is composed; on choosing, it goes and the letters become
  // capitals.
  expect(await writer.look()).toBe('YUFAN|');
  await writer.press('ArrowLeft');
  await writer.compose('2', '-2');
  // From YUFA|N the dash is dropped and the caret stays behind the 2, not at the end.
  expect(await writer.look()).toBe('YUFA2|N');
  await writer.press('Control+z');
  expect(await writer.look()).toBe('YUFAN|');
});

test('and in those that lie over a page, or come later', async ({ client, page, phone, service }) => {
  test.slow();
  await client.openHome(page);
  const given = await argumentsFor(service);
  await signIn(page, phone, 'author');
  const press = (name: string) => page.getByRole('button', { name }).first().tap();
  // Each route comes with the steps that bring up its field; a route with two such layers is
  // listed twice.
  const places: [route: string, open: () => Promise<void>][] = [
    ['/thread', () => page.getByTestId('thread_fixed_comment_input').tap()],
    [
      '/thread',
      async () => {
        await page.getByTestId('thread_fixed_gift').tap();
        await page.getByRole('radio', { name: '自定义' }).tap();
      },
    ],
    ['/upload/upload', () => press('添加标签')],
    [
      '/ai_drama/player',
      async () => {
        await page.getByTestId('ai_drama_side_comment').tap();
        await page.getByTestId('comment_modal_composer').tap();
      },
    ],
    [
      '/my/onlineservice',
      async () => {
        await page.getByRole('radio', { name: '观影' }).tap();
        await page.getByLabel('问题描述').fill('画面是黑的');
        await press('提交反馈');
        await expect(page.getByTestId('talk_input')).toBeVisible();
      },
    ],
    ['/game', () => press('五子连珠')],
  ];
  const problems: string[] = [];
  for (const [route, open] of places) {
    await phone.open(route, given[route]);
    await open();
    await settled(page);
    // Without a field in sight tryFields would find nothing and the place would pass untried.
    await expect(page.locator('[data-entry]').last().getByRole('textbox').first()).toBeVisible();
    problems.push(...(await tryFields(page, route)));
    await phone.home();
  }
  expect(problems).toEqual([]);
});

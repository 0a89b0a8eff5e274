/*
 * Goes through the post form the way a person does, from text and picture to board, title and
 * sending, and returns only when the notice of the submitted review is visible.
 */
import { readFile } from 'node:fs/promises';
import { expect, type Page } from '@playwright/test';
import type { PhoneHand } from './client';
import { top } from './purse';

/** Writes "江边的风", a post with one picture, and sends it to its review. */
export async function writePost(page: Page, phone: PhoneHand): Promise<void> {
  await phone.open('/thread_edit');
  await page.getByRole('textbox', { name: '分享你的想法...' }).fill('风很大，纸船还是出发了。');
  const photo = await readFile(new URL('../../service/media/photos/boats.webp', import.meta.url), 'base64');
  await phone.pick({ name: 'boats.webp', type: 'image/webp', data: photo });
  await page.getByRole('button', { name: '图片', exact: true }).tap();
  await page.getByRole('button', { name: /^从相册选择/ }).tap();
  // Waits until the picture counts as one of eighteen, so the form is not sent on without it.
  await expect(page.getByText('1/18')).toBeVisible();
  await page.getByRole('button', { name: /发布板块/ }).tap();
  await page.getByRole('button', { name: '同城' }).last().tap();
  await page.getByLabel('请输入帖子标题').fill('江边的风');
  await top(page).getByRole('button', { name: '发布', exact: true }).tap();
  await expect(page.getByText('已提交审核')).toBeVisible();
}

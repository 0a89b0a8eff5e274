/*
 * Walks one list through its editing mode: choosing, a cancelled and a confirmed removal, one that
 * partly fails, and emptying. The steps build on each other, as later ones count on the rows left
 * by earlier ones.
 */
import { expect, test } from './kit';

test('rows are chosen and removed, what could not be removed stays, and a list is emptied at once', async ({
  page,
  open,
}) => {
  await open('choosing');
  // Names match by parts, so the blank keeps row 1 from also matching 10 or 12.
  const row = (id: number) => page.getByRole('checkbox', { name: `${id} ` });
  const remove = page.getByRole('button', { name: /^删除/ });
  const confirm = page.locator('[data-entry="confirm"]');
  await expect(page.getByRole('article').first()).toBeVisible();
  await expect(remove).toHaveCount(0);
  await page.getByRole('button', { name: '编辑' }).tap();
  await expect(remove).toBeDisabled();

  for (const id of [1, 2, 3, 4]) await row(id).tap();
  await row(2).tap();
  await expect(row(2)).not.toBeChecked();
  // Four were chosen and row 2 was given back: 4 − 1 = 3.
  await expect(remove).toHaveText('删除(3)');
  await remove.tap();
  await confirm.getByRole('button', { name: '取消' }).tap();
  await expect(confirm).toHaveCount(0);
  await remove.tap();
  await expect(confirm).toContainText('确定删除3条收藏吗？');
  await confirm.getByRole('button', { name: '删除' }).tap();
  await expect(row(1)).toHaveCount(0);
  await expect(row(2)).toBeVisible();

  await row(9).tap();
  await row(8).tap();
  await remove.tap();
  await confirm.getByRole('button', { name: '删除' }).tap();
  await expect(page.getByText('删除失败，请稍后再试')).toBeVisible();
  await expect(row(8)).toHaveCount(0);
  // Of the two, 8 is removed and 9 is refused; 9 stays chosen, ready for another try.
  await expect(row(9)).toBeChecked();

  await page.getByRole('button', { name: '一键清空' }).tap();
  await confirm.getByRole('button', { name: '清空' }).tap();
  await expect(page.getByText('暂无收藏')).toBeVisible();
  await expect(page.getByRole('button', { name: '编辑' })).toBeVisible();
});

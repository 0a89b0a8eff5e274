/*
 * Follows money from a reader to an author and on to a payout. The author's client publishes a
 * post and a video, which are approved before a second client with its own browser context opens
 * them. The reader comments, tips and buys, and the author's messages, income and balance must
 * show the same sums. Amounts are counted in hundredths and turned into text at the end. The
 * number of the payout is then used in a question to the support page.
 */
import { LOGINS } from '../../service/world/seeds/seed_logins';
import { phoneOf } from '../support/client';
import { filmOf } from '../support/films';
import { openTab, Tab } from '../support/home_tab';
import { expectBalance, top } from '../support/purse';
import { expect, test } from '../support/short_videos';
import { signIn } from '../support/sign_in';
import { writePost } from '../support/write_post';

test.setTimeout(240_000);
test.use({ actionTimeout: 20_000 });

test('from a photo to a payout: what one person gives is what the other gets, and takes out', async ({
  browser,
  client,
  page,
  phone,
  service,
}) => {
  await client.openHome(page);
  await signIn(page, phone, 'author');
  // Read before anything is earned; all later balances of the author are reckoned from here.
  const before = await service.post<{ balance: number }>('account', { phone_of: LOGINS.author });
  // Takes the change in hundredths. With 40,000 at the start, earned(778) gives 407.78.
  const earned = (fen: number) => ((before.balance + fen) / 100).toFixed(2);

  await writePost(page, phone);
  await page.getByRole('button', { name: '关闭' }).last().tap();

  await phone.open('/upload/selectvideo');
  const film = await filmOf('alpine_lake', 20);
  await phone.pick({ name: '湖.mp4', type: 'video/mp4', data: film.toString('base64') });
  await page.getByRole('button', { name: /^从相册选择/ }).tap();
  await page.getByLabel('视频标题').fill('早晨的湖，船还没醒');
  await page.getByRole('button', { name: /添加标签/ }).tap();
  await page.getByRole('dialog').getByRole('button', { pressed: false }).first().tap();
  await page.getByRole('button', { name: '确定' }).tap();
  await page.getByRole('button', { name: /视频定价/ }).tap();
  await page.getByRole('button', { name: '2元' }).first().tap();
  await page.getByRole('button', { name: '发布', exact: true }).tap();
  await expect(page.getByText('发布成功')).toBeVisible();
  // Approves what the author has sent in so far, so it has to follow the post and the video and
  // come before the reader looks for them.
  await service.post('account', { phone_of: LOGINS.author, review: 'approved' });
  await phone.home();

  const reader = await client.another();
  // A context of its own keeps the reader's storage apart from the author's, and without hasTouch
  // tap would throw.
  const readerPage = await (await browser.newContext({ hasTouch: true })).newPage();
  const readerPhone = phoneOf(readerPage);
  await reader.openHome(readerPage);
  // Done once the reader's client is open, and followed by opening it anew so that it shows the
  // new level and money. The 1000 are ¥10.00.
  await service.changeViewer({ add_money: 1000, vip_level: 4 });
  await reader.open(readerPage);
  await openTab(readerPage, Tab.community);
  await readerPage.getByRole('tab', { name: '最新' }).tap();
  await readerPage.getByRole('button', { name: '江边的风', exact: true }).tap({ position: { x: 100, y: 75 } });
  await top(readerPage).getByRole('button', { name: /关注/ }).first().tap();
  await readerPage.getByTestId('thread_fixed_comment_input').tap();
  await readerPage.getByTestId('comment_modal_input').fill('纸船是你折的吗？');
  await readerPage.getByTestId('comment_modal_send').tap();
  await expect(readerPage.getByText('评论已提交审核')).toBeVisible();
  await readerPage.getByTestId('thread_fixed_gift').tap();
  await readerPage.getByRole('button', { name: '打赏 ¥6.66' }).tap();
  // Two entries, because the tip is listed among the comments next to the written one.
  await expect(readerPage.getByText('全部评论 (2)')).toBeVisible();

  await readerPhone.open('/search', { keyword: '早晨的湖' });
  await top(readerPage).getByRole('tab', { name: '短视频' }).tap();
  await top(readerPage)
    .getByRole('article')
    .filter({ visible: true })
    .first()
    .tap({ position: { x: 60, y: 100 } });
  // Ten seconds are free.
  await top(readerPage).getByTestId('paid_content_buy').tap();
  await readerPage.getByRole('button', { name: '确认支付' }).tap();
  // The button to buy disappears once the video is paid for, which also shows that the payment is
  // through before the balance is read.
  await expect(top(readerPage).getByTestId('paid_content_buy')).toHaveCount(0);
  // ¥19.90 less the tip of 6.66 and the video at 1.60, which is 2.00 with the member's fifth off,
  // leaves 11.64. toFixed removes the noise of floating point.
  await expectBalance(readerPage, readerPhone, (19.9 - 6.66 - 1.6).toFixed(2));

  await openTab(page, Tab.profile);
  await page.getByRole('button', { name: '消息' }).tap();
  // Of the 1.60 paid, 70 per cent reach the author: 1.12.
  await expect(top(page)).toContainText('你的视频《早晨的湖，船还没醒》卖出了一份，收益 ¥1.12 已到钱包。');
  await expect(top(page)).toContainText('打赏了你 ¥6.66');
  await top(page)
    .getByRole('button', { name: /评论了你的动态$/ })
    .first()
    .tap();
  await expect(page.getByTestId('thread_detail_title')).toHaveText('江边的风');
  await expect(top(page)).toContainText('纸船是你折的吗？');
  await phone.home();
  // The tip arrives whole, the sale with its share: 666 + 112 = 778 hundredths more than at the
  // start.
  await expectBalance(page, phone, earned(666 + 112));
  await phone.open('/my/income');
  await expect(top(page)).toContainText('+¥6.66');
  await expect(top(page)).toContainText('+¥1.12');
  await phone.open('/my/video_paid');
  await expect(top(page).getByRole('button', { name: /购买人数\s*1人\s*总收益\s*¥1.12/ })).toBeVisible();

  await phone.open('/my/newcashpage');
  await top(page).getByText('¥350', { exact: true }).tap();
  await top(page).getByRole('button', { name: '确认提现' }).first().tap();
  await page.getByRole('button', { name: '查看提现记录' }).last().tap();
  await expect(top(page)).toContainText('待审核');
  // Picks the first five digits in a row out of the text. Without them exec gives null, and taking
  // it apart throws here instead of sending a question without a number.
  const [number] = /\d{5}/.exec(
    (await top(page)
      .getByText(/^单号: /)
      .first()
      .textContent())!,
  )!;
  await phone.home();
  // The ¥350, 35,000 hundredths, are gone from the balance while the request is still waiting for
  // approval.
  await expectBalance(page, phone, earned(666 + 112 - 35_000));

  await phone.open('/my/onlineservice');
  await page.getByRole('radio', { name: '提现' }).tap();
  await page.getByLabel('问题描述').fill(`提现单号 ${number}，请问什么时候到账？`);
  await page.getByRole('button', { name: '提交反馈' }).tap();
  await expect(page.getByRole('region', { name: '原始反馈' })).toContainText(number);
  await readerPage.context().close();
  await reader.close();
});

/*
 * Keeps a table of functions that open dialogs and sheets filled with overlong names, long texts
 * and many entries, so that wrapping, cutting off and scrolling can be looked at. The same table
 * is drawn as one row per entry and put on `window.dialogs`, so a dialog can be opened by a tap or
 * by its key. Shared fixtures are built once, when the module loads; the user with a long name and
 * a large balance is sent to the user state after the page mounts.
 */
import { useEffect } from 'react';
import { CatalogCache } from '@/core/globals/catalog_cache';
import { BlocObj } from '@/core/state/bloc_obj';
import { UpdateUser } from '@/core/state/user_bloc';
import { AiDramaEpisode } from '@/domain/models/ai_drama/detail';
import { AiDrama } from '@/domain/models/ai_drama/drama';
import { Announcement } from '@/domain/models/announcement';
import { Thread } from '@/domain/models/community';
import { parseNovel } from '@/domain/models/novel';
import { Order, OrderPayment } from '@/domain/models/order';
import { User } from '@/domain/models/user';
import { AiDramaEpisodeSheet } from '@/features/ai_drama/episodes/episode_sheet';
import { AiDramaChannelPicker } from '@/features/ai_drama/home/channel_picker';
import { chooseBoard } from '@/features/community/thread_edit/board_sheet';
import { showMediaSourceSheet } from '@/features/community/thread_edit/media_source_sheet';
import { showAIAccessDialog } from '@/features/companions/access/ai_access_dialog';
import { showGameTransferPrompt } from '@/features/game/transfer_prompt';
import { showAvatarSheet } from '@/features/profile/editing/avatar_sheets';
import { LikeDialog } from '@/features/profile/home/like_dialog';
import { showPublishMenu } from '@/features/profile/works/publish_menu';
import { chooseTags } from '@/features/upload/tag_sheet';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { choose } from '@/kit/dialogs/sheet';
import { Card, Row } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { BindPhoneDialog } from '@/shared/account/bind_phone_dialog';
import { showComments } from '@/shared/comments/comment_sheet';
import { openNotice } from '@/shared/notices/notice_dialog';
import { askToBuy } from '@/shared/novels/ask_to_buy';
import { NxWallet } from '@/shared/paying/nx_wallet';
import { showPayDialog } from '@/shared/paying/order_status_dialog';
import { showPaymentDialog } from '@/shared/paying/payment_dialog';
import { showPrivilegeDialog } from '@/shared/people/privilege_dialog';
import { GiftDialog } from '@/shared/threads/gift_dialog';
import { UpdateDialog } from '@/shared/update/update_dialog';
import { video } from './lists';

const name = '一个很长很长的名字写满二十四个字也没有人会觉得奇怪吧';
/**
 * Has no spaces, and browsers don't break a line at an underscore by default, so this is one long
 * unbreakable word. The Chinese `name` may break between its characters; together they test both
 * ways of running out of room.
 */
const file = 'VID_20270103_134512_Stadium_Full_Recording_final';
const sentences = (count: number) => '这里有许多要说的话，一行是放不下的。'.repeat(count);
/**
 * Calls `make` with 0 up to `count - 1`. The comma in `<T,>` keeps the parser from reading the
 * type parameter as a JSX tag.
 */
const many = <T,>(count: number, make: (at: number) => T): T[] => Array.from({ length: count }, (_, at) => make(at));

/**
 * The `!` promises that this literal parses. If a changed field broke that, nothing would fail
 * here, but later, where the sheet uses the drama.
 */
const drama = AiDrama.tryParse({
  id: 1,
  title: name,
  intro: sentences(9),
  play_count: 98_765_432,
  episode_count: 240,
})!;
/**
 * Every third episode costs 100, beginning with the first: `at` 0 and 3 are episodes 1 and 4. The
 * others have price 0, so the sheet gets both kinds.
 */
const episodes = many(
  240,
  (at) => AiDramaEpisode.tryParse({ id: at + 1, episode_no: at + 1, price: at % 3 ? 0 : 100 })!,
);

/** Each dialog and sheet, with as much in it as somebody may meet. */
const dialogs: Record<string, () => unknown> = {
  question: () => KxDialog.ask({ title: name, text: sentences(30), yes: '去充值' }),
  notice: () =>
    openNotice(
      Announcement.of({
        title: file,
        content: sentences(40),
        button1: true,
        button_title1: '查看活动详情与规则',
        button2: true,
        button_title2: '下次再提醒我吧',
      }),
    ),
  // Labels alternate between a numbered bank and the unbreakable file name, and every third option
  // has a note, so rows of different heights stand side by side. The current value 44 lies far
  // down the list; its label is the bank's (44 % 2 is 0) and it has no note (44 % 3 is 2).
  choice: () =>
    choose(
      name,
      many(60, (at) => ({ value: at, label: at % 2 ? file : `第${at}家银行`, note: at % 3 ? undefined : name })),
      44,
    ),
  update: () => UpdateDialog.show({ version: '12.10.204', log: sentences(20), address: '' }),
  phone: () => BindPhoneDialog.show(),
  privilege: () => showPrivilegeDialog(),
  order: () => showPayDialog(Order.of({ order_number: '1' }), () => {}),
  payment: () =>
    showPaymentDialog({
      payments: many(16, (at) => OrderPayment.of({ id: at, name: `${at} ${at % 2 ? name : file}` })),
      wallet: new NxWallet(),
      payCallBack: () => {},
      balancePayCallBack: () => {},
    }),
  // The title is replaced after parsing, so the dialog gets the file name as the novel's title and
  // the long Chinese name as the chapter's.
  novel: () => askToBuy({ ...parseNovel({ id: 1, title: name }), title: file, chapterTitle: name }),
  gift: () => GiftDialog.show(Thread.of({ id: 1, user_id: 9 })),
  likes: () => LikeDialog.show(User.of({ username: file })),
  companion: () => showAIAccessDialog(sentences(4)),
  game: () => showGameTransferPrompt(name, 1_234_567_890),
  tags: () => {
    // Filled before the sheet opens, because `chooseTags` is handed just the chosen tags. Index 8
    // gives `标签8`; multiples of 7 give the long name with `at % 5` characters cut off the front,
    // so 7 loses two. Those thirteen tags share five texts, so duplicates occur. Nothing here
    // restores the cache afterwards.
    CatalogCache.hotTags = many(90, (at) => ({ tag: at % 7 ? `标签${at}` : name.slice(at % 5) })) as never;
    return chooseTags([name, file]);
  },
  // The cast lets objects with two fields pass for boards. If the sheet came to read another
  // field, it would get undefined without a compile error.
  board: () => chooseBoard(many(40, (at) => ({ id: at, name: at % 2 ? name : file })) as never, 30),
  source: () => showMediaSourceSheet('图片'),
  avatar: () => showAvatarSheet(),
  publish: () => showPublishMenu(),
  comments: () => showComments(video(1)),
  // Episode 235 of 240 is near the end, so the current place is far from where the list begins.
  episodes: () => AiDramaEpisodeSheet.show({ drama, episodes, current: 235, intro: sentences(9) }),
  channels: () =>
    AiDramaChannelPicker.show(many(60, (at) => ({ id: at, name: at % 2 ? `频道${at}` : name })) as never, 50),
};

declare global {
  interface Window {
    /**
     * Optional, because an effect sets it after the page has mounted; a script has to wait for it.
     */
    dialogs?: typeof dialogs;
  }
}

export function FullDialogs() {
  // The empty dependency list ties this to mounting, not to each render. There is no cleanup, so
  // the table stays on `window` and the user stays in the state after the page is left.
  useEffect(() => {
    window.dialogs = dialogs;
    BlocObj.user.add(new UpdateUser(User.of({ id: 7, username: file, balance: 1_234_567_890 })));
  }, []);
  return (
    <Scaffold title="装满的弹窗">
      <Card style={{ margin: 'var(--space-12)' }}>
        {Object.entries(dialogs).map(([name, open]) => (
          <Row key={name} title={name} onPress={() => void open()} />
        ))}
      </Card>
    </Scaffold>
  );
}

/*
 * Turns one picked film into a published video. A single form controller holds title, tags, price,
 * preview and the state of sending; the parts of the page read it and write back through it. The
 * preview's player measures the film, and a film that is too short closes the page. What the
 * member may still publish comes from the session's permissions and decides whether the button
 * works and whether a price can be set. While publishing runs, the content is inert and the button
 * cancels instead.
 */
import { CircleDollarSign, Clapperboard, Info, Smartphone, Tag, Timer } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { SessionStore } from '@/core/globals/session_store';
import { Glass } from '@/core/router/glass';
import { type RouteProps, useEntry } from '@/core/router/page';
import { WakelockOwner } from '@/core/services/device/screen';
import { UserSessionService } from '@/core/services/user_session_service';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { useWatched } from '@/core/state/watched';
import { FormatUtils } from '@/core/utils/format_utils';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { choose } from '@/kit/dialogs/sheet';
import { useAskBeforeLeaving } from '@/kit/forms/ask_before_leaving';
import { TextLines } from '@/kit/forms/text_input';
import { ToastService } from '@/kit/toast/toast_service';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Later } from '@/kit/widgets/later';
import { StateChip } from '@/kit/widgets/marks';
import { Card, Row } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { LongFormVideoController } from '@/shared/player/long_form/long_form_video_controller';
import { LongFormVideoView } from '@/shared/player/long_form/long_form_video_view';
import { SendingRing } from '@/shared/uploading/sending_ring';
import { chooseTags } from './tag_sheet';
import { leftOf, paidRule, previews, shortestVideo, VideoUploadController, yuan } from './video_upload_controller';
import styles from './video_upload_page.module.css';

const longestTitle = 80;

/** A film gets its title, tags and price, and goes to the service. */
export function VideoUploadPage({ args }: RouteProps<'/upload/upload'>) {
  const entry = useEntry();
  // The page owns the form and hands this same object to each part below, so a change made in one
  // part is seen in the others.
  const form = useOwned(() => new VideoUploadController(args?.videoFileName ?? ''));
  const rights = useWatched(SessionStore, ({ userPermission }) => userPermission);
  const { isShort, isAllowed, isPublishing } = useStore(form);
  useEffect(() => {
    // The form doubles as the name of the holder: the cleanup must release with the very object
    // that acquired, or the screen would stay awake after the page is gone.
    WakelockOwner.acquire(form);
    return () => {
      WakelockOwner.release(form);
    };
  }, [form]);
  useAskBeforeLeaving(form.hasWords);

  // What is left is split into free and paid uploads for the kind of this film. With 0 free and 2
  // paid the button still works and the price can be set; with 2 free and 0 paid it works, but the
  // pricing rows are switched off.
  const { free, paid } = leftOf(rights, isShort);
  const isOpen = isAllowed === 'known' && free + paid > 0;
  // Kept apart from `!isOpen`, which is also true before the permission is known. In that time the
  // button is disabled but still says 发布, and does not claim that today's uploads are used up.
  const used = isAllowed === 'known' && !isOpen;
  const label = used ? `今日${isShort ? '短' : '长'}视频发布次数已用完` : '发布';
  return (
    <Scaffold
      account
      title="发布视频"
      footer={
        <div className={styles.send}>
          {isPublishing ? (
            <Button wide look="line" onClick={() => void form.cancel()}>
              上传中，取消发布
            </Button>
          ) : (
            <Button wide disabled={!isOpen} onClick={() => void form.publish(entry)}>
              {label}
            </Button>
          )}
          <Glass over={isPublishing || undefined} />
        </div>
      }
    >
      <div className={styles.page} inert={isPublishing}>
        <Preview form={form} />
        <Title form={form} />
        <Card>
          <TagRow form={form} />
        </Card>
        <Later>
          <Price form={form} canSell={paid > 0} />
          <Tips form={form} />
        </Later>
      </div>
    </Scaffold>
  );
}

interface PartProps {
  form: VideoUploadController;
}

function Preview({ form }: PartProps) {
  const entry = useEntry();
  const { isShort, duration, isPublishing } = useStore(form);
  const player = useOwned(() => new LongFormVideoController({ path: form.file, controls: 'bar' }));
  const frame = useRef<HTMLDivElement>(null);
  // When sending starts, the film stops and the frame is scrolled into view, because the ring that
  // shows the progress is drawn over it. The end of sending does not start the film again.
  useEffect(() => {
    if (!isPublishing) return;
    player.core.pause();
    // The frame is rendered in every state of this part, so the ref is set by the time an effect
    // runs.
    frame.current!.scrollIntoView({ block: 'center', behavior: 'smooth' });
  }, [player, isPublishing]);
  useEffect(() => {
    // A film that the player cannot get ready is measured as 0 and the page stays open. The parts
    // of the page treat a duration of 0 as not known: no length is shown and no preview choice is
    // held back.
    player.ready.then(
      () => {
        // `disposed` is asked first, since the player may become ready after the member has left;
        // measuring, the toast and the closing would then come too late. A falsy answer from
        // `measure` means the film is too short.
        if (player.core.disposed || form.measure(player.duration)) return;
        ToastService.error(`视频时长小于${shortestVideo}秒，请重新选择！`);
        entry.close();
      },
      () => form.measure(0),
    );
  }, [player, form, entry]);
  return (
    <Card className={styles.preview}>
      <div ref={frame} className={styles.frame}>
        <LongFormVideoView player={player} />
        {isPublishing && (
          <div className={styles.over} data-theme="dark">
            <SendingRing sender={form.sender} otherwise="正在提交..." />
          </div>
        )}
      </div>
      <p>
        <StateChip look="bad" icon={isShort ? Smartphone : Clapperboard}>
          {isShort ? '短视频' : '长视频'}
        </StateChip>
        {duration > 0 && <span>时长: {FormatUtils.formatDuration(duration)}</span>}
      </p>
    </Card>
  );
}

function Title({ form }: PartProps) {
  const title = useStore(form, (state) => state.title);
  return (
    <Card className={styles.title}>
      <h3>
        视频标题 <b>*</b>
      </h3>
      <TextLines
        rows={2}
        aria-label="视频标题"
        placeholder="输入吸引人的标题，获得更多播放量"
        value={title}
        longest={longestTitle}
        onChange={(title) => form.set({ title })}
      />
    </Card>
  );
}

function TagRow({ form }: PartProps) {
  const tags = useStore(form, (state) => state.tags);
  const change = async () => {
    const chosen = await chooseTags(tags);
    // Closing the sheet without an answer keeps the tags as they are. An empty array is truthy, so
    // choosing no tags does clear them.
    if (chosen) form.set({ tags: chosen });
  };
  return (
    <Row
      icon={Tag}
      title="添加标签"
      value={<span className={styles.tags}>{tags.join('、') || '选择标签让更多人看到'}</span>}
      onPress={() => void change()}
    />
  );
}

/**
 * Without paid uploads left the two rows lose their handlers and the card its normal look, but the
 * button with the rule still opens, so the member can read what applies to them.
 */
function Price({ form, canSell }: PartProps & { canSell: boolean }) {
  const rights = useWatched(SessionStore, ({ userPermission }) => userPermission);
  const { isShort, price, preview, duration } = useStore(form);
  const rule = paidRule(rights, isShort);
  const changePreview = async () => {
    // Object keys come back as strings, hence `Number`. Only previews strictly shorter than the
    // film are offered: a film of 30 seconds gets no choice of 30 or more. While the duration is 0
    // all choices stay.
    const choices = Object.entries(previews)
      .map(([seconds, label]) => ({ value: Number(seconds), label }))
      .filter(({ value }) => duration === 0 || value < duration);
    const chosen = await choose<number>('选择试看时间', choices, preview);
    // Compared with undefined and not tested for truth, so that a choice with the value 0 would be
    // kept too.
    if (chosen !== undefined) form.set({ preview: chosen as keyof typeof previews });
  };
  return (
    <Card className={canSell ? '' : styles.off}>
      <button
        type="button"
        className={styles.rule}
        onClick={() => KxDialog.alert(`当前会员：${UserSessionService.vipInfo()}\n${rule}`)}
      >
        <Icon of={Info} size={15} />
        {rule}
      </button>
      <Row
        icon={CircleDollarSign}
        title="视频定价"
        value={yuan(price)}
        onPress={canSell ? () => void form.choosePrice() : undefined}
      />
      <Row
        icon={Timer}
        title="试看时间"
        value={previews[preview]}
        onPress={canSell ? () => void changePreview() : undefined}
      />
    </Card>
  );
}

function Tips({ form }: PartProps) {
  const { share_ratio, play_incentive } = useWatched(SessionStore, ({ userPermission }) => userPermission);
  const { isShort, price } = useStore(form);
  // The ratio is a percentage: a price of 10 with a ratio of 60 gives 10 * 60 / 100, shown as
  // 6.00元. A free video leaves the phrase out.
  const earned = price > 0 ? `，单次购买预计收益${((price * share_ratio) / 100).toFixed(2)}元` : '';
  // The incentive is the number of plays that earn 1元, not an amount of money, so it is printed as
  // it is.
  const plays = play_incentive > 0 ? `，${play_incentive}次播放预计收益1元` : '';
  return (
    <Card className={styles.tips}>
      <h3>温馨提示</h3>
      <ul>
        <li>
          发布后为{isShort ? '短视频' : '长视频'}
          {earned}
          {plays}
        </li>
        <li>会员等级越高，收费视频收益比例和播放量收益越高</li>
        <li>视频质量越高，粉丝越多。内容越真实，越容易审核通过</li>
        <li>视频文件大小建议不超过500M，时长在15秒-2小时之间</li>
      </ul>
    </Card>
  );
}

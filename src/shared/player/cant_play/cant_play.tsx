import { ChevronRight, CircleCheck, Clock, Crown, RotateCw, Share2, UserRound } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { useErrand } from '@/core/router/errand';
import { navigator } from '@/core/router/navigator';
import { useVisibilityNotifier } from '@/core/router/page';
import { type PlayCode, playsForPhone } from '@/core/services/daily_quotas';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';
import { FormatUtils } from '@/core/utils/format_utils';
import { priceToPay, type VideoModel } from '@/domain/models/video';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { Icon } from '@/kit/widgets/icon';
import { phone } from '@/platform/phone';
import { buyVideo } from '../../paying/buy_video';
import { PaidContentCard } from '../../paying/paid_content_card';
import styles from './cant_play.module.css';

interface CantPlayProps {
  video: VideoModel;
  code: PlayCode;
  /** Shows the part of a paid video that anyone may watch. */
  onPreview: () => void;
  /** The person may have gained the right to watch: `canPlay` is to be asked again. */
  onUnlock: () => void;
}

/** Stands over a video that may not play, and offers the ways to it. */
export function CantPlay({ video, code, onPreview, onUnlock }: CantPlayProps) {
  if (code === 2) return <PaidOffer video={video} onPreview={onPreview} onUnlock={onUnlock} />;
  return code === -1 ? <WithoutFreePlay onReturn={onUnlock} /> : null;
}

function PaidOffer({ video, onPreview, onUnlock }: Omit<CantPlayProps, 'code'>) {
  const errand = useErrand();
  return (
    <PaidContentCard
      content={
        <span className={styles.facts}>
          <Icon of={Clock} size={14} />
          时长 {FormatUtils.formatDuration(video.duration)}
          <Icon of={CircleCheck} size={14} className={styles.good} />
          永久观看
        </span>
      }
      price={priceToPay(video)}
      listPrice={video.price}
      priceTag="会员价"
      buyLabel="立即购买"
      onBuy={() => void buyVideo(errand, video, onUnlock)}
      asking={errand.value}
      secondaryLabel={video.preview_time > 0 ? '免费试看' : undefined}
      onSecondary={onPreview}
    />
  );
}

const today = () => new Date(phone.now()).toDateString();

/**
 * Tries again when the film may have become free to watch: the person is back, or has become a member, or it is another
 * day. That begins with whoever comes back or touches the page, not at midnight: the film would play to nobody.
 */
function useAnotherTry(act: () => void): void {
  const isVisible = useVisibilityNotifier();
  const latest = useRef(act);
  useEffect(() => {
    latest.current = act;
  });
  useEffect(() => {
    const day = today();
    const over = new AbortController();
    const look = () => isVisible.value && latest.current();
    // A touch that leaves the page is done with it first.
    const lookOnNewDay = () => setTimeout(() => !over.signal.aborted && today() !== day && look());
    document.addEventListener('click', lookOnNewDay, { signal: over.signal });
    const stops = [
      isVisible.subscribe(look),
      BlocObj.user.subscribe(look),
      phone.lifecycle.subscribe(() => phone.lifecycle.value === 'resumed' && lookOnNewDay()),
    ];
    return () => {
      over.abort();
      for (const stop of stops) stop();
    };
  }, [isVisible]);
}

function WithoutFreePlay({ onReturn }: { onReturn: () => void }) {
  useAnotherTry(onReturn);
  const isLogin = useStore(BlocObj.user, (state) => state.isLogin);
  return isLogin ? <MemberOffer onReturn={onReturn} /> : <AccountMissing />;
}

/** Whoever this is may be a member, or have free plays left. */
const AccountMissing = () => (
  <section className={styles.member}>
    <h3>还没有连上您的账号</h3>
    <p>连上后才知道能否观看，会员不受影响</p>
    <div>
      <button type="button" onClick={() => void runWithLoading('正在连接...', () => UserSessionService.signIn())}>
        <Icon of={RotateCw} size={16} />
        重新连接
      </button>
      <button type="button" className={styles.vip} onClick={() => UserSessionService.checkLogin()}>
        <Icon of={UserRound} size={16} />
        登录
      </button>
    </div>
  </section>
);

function MemberOffer({ onReturn }: { onReturn: () => void }) {
  const lacksPhone = useStore(BlocObj.user, ({ user }) => !user?.phone);
  return (
    <section className={styles.member}>
      <h3>开通VIP 畅享精彩</h3>
      <p>今日免费观看次数已用完</p>
      {lacksPhone && (
        <button
          type="button"
          className={styles.bind}
          onClick={() => void navigator.push('/my/bindphone').then(onReturn)}
        >
          绑定手机号可继续观看{playsForPhone}个视频
          <Icon of={ChevronRight} size={14} />
        </button>
      )}
      <div>
        <button type="button" onClick={() => void navigator.push('/my/publicity')}>
          <Icon of={Share2} size={16} />
          立即分享
        </button>
        <button type="button" className={styles.vip} onClick={() => void navigator.push('/my/vip').then(onReturn)}>
          <Icon of={Crown} size={16} />
          开通VIP
        </button>
      </div>
    </section>
  );
}

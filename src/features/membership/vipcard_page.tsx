/*
 * Shows the membership card with its state, its remaining time and the upload rights that come
 * with it. Level and end time come from the user store, the permissions from the session store,
 * and both are refreshed once when the page opens. Whether the membership is new, running or
 * expired is derived from the end time at each render, and the texts, icons and footer button
 * follow from that.
 */
import {
  BadgeCheck,
  ChartPie,
  Clapperboard,
  Clock,
  CloudUpload,
  Crown,
  Film,
  type LucideIcon,
  NotebookPen,
  TimerOff,
  TriangleAlert,
  Upload,
} from 'lucide-react';
import { type CSSProperties, useEffect } from 'react';
import { SessionStore } from '@/core/globals/session_store';
import { navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';
import { useWatched } from '@/core/state/watched';
import { FormatUtils } from '@/core/utils/format_utils';
import type { UserPermission } from '@/domain/models/user';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { IconBox } from '@/kit/widgets/icon_box';
import { Card, Heading } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { phone } from '@/platform/phone';
import { TipsCard } from '@/shared/cards/info_cards';
import { yuan } from '@/shared/money/money';
import { downloadAllowance } from './download_allowance';
import { VipFace } from './vip_face';
import styles from './vipcard_page.module.css';

/**
 * Milliseconds in a day, the unit in which the end time is compared with the clock.
 */
const day = 86_400_000;
const highest = 4;

/** The person's membership: its level, how long it lasts and what it allows. */
export function VipCardPage() {
  // Without a user both numbers fall back to 0, which the code below reads as no level and never a
  // member.
  const { isLogin, level, end } = useStore(BlocObj.user, ({ isLogin, user }) => ({
    isLogin,
    level: user?.vip_level ?? 0,
    end: user?.vip_time ?? 0,
  }));
  const allowed = useWatched(SessionStore, ({ userPermission }) => userPermission);
  useEffect(() => {
    void UserSessionService.refreshUserInfoAndPermission();
  }, []);
  // Taken at render time; no timer runs here, so a membership that ends while the page is open
  // shows as expired at the next render.
  const left = end - phone.now();
  // Less than one second left already counts as expired.
  const isExpired = left < 1000;
  // An end of 0 also makes left negative, so a new person is expired too; the texts therefore have
  // to tell the two apart.
  const isNew = end === 0;
  // Cut down to whole days: 36 hours are 129,600,000 ms, or 1.5 days, and show as 1. In the last
  // 24 hours a running membership shows 0.
  const days = Math.trunc(left / day);
  // The order matters: being signed out outranks whatever the dates say, and isNew is asked just
  // among the expired.
  const [state, advice] = !isLogin
    ? ['还没有连上您的账号', '连上后显示您的会员']
    : !isExpired
      ? ['会员生效中', level === highest ? `剩余 ${days} 天` : `剩余 ${days} 天，请及时续费`]
      : isNew
        ? ['尚未开通会员', '开通后即可享受会员特权']
        : ['会员已过期', '续费后即可继续享受会员特权'];
  // The footer button is left out for a running membership of the highest level, which has nothing
  // to buy yet. In the tips, a share_ratio of 60 percent times 5 gives 300, the income from a 5
  // yuan video in hundredths of a yuan.
  return (
    <Scaffold
      title="我的会员卡"
      account
      footer={
        isLogin &&
        (level !== highest || isExpired) && (
          <Button wide onClick={() => void navigator.push('/my/vip')}>
            <Icon of={Crown} />
            {isNew ? '立即开通' : '立即续费'}
          </Button>
        )
      }
    >
      <div className={styles.cards}>
        <div className={styles.face}>
          <VipFace
            level={level}
            title={UserSessionService.vipLevel(level)}
            foot={!isNew && <Validity isExpired={isExpired} end={end} />}
          >
            <p>{level > 0 ? `无限观看，${downloadAllowance(level)}` : '开通后无限观看'}</p>
          </VipFace>
        </div>
        <Card className={`${styles.state} ${isExpired ? styles.over : ''}`}>
          <Icon of={isExpired ? TimerOff : BadgeCheck} size={28} />
          <div>
            <h2>{state}</h2>
            <p>{advice}</p>
          </div>
          {!isExpired && (
            <span>
              <b>{days}</b> 天
            </span>
          )}
        </Card>
        <Privileges allowed={allowed} />
        <TipsCard
          title="收益说明"
          tips={[
            allowed.is_loaded
              ? `收费视频用户购买获得收益比例为 ${yuan(allowed.share_ratio)}（例如视频售价5元，用户购买即可获得 ${yuan(allowed.share_ratio * 5)} 元收益）`
              : '收费视频被用户购买后，您按会员等级获得收益',
            ...(allowed.play_incentive > 0 ? [`上传视频 ${allowed.play_incentive} 次播放预计收益1元`] : []),
          ]}
        />
      </div>
    </Scaffold>
  );
}

/**
 * Rendered just when the end is not 0, so the zero of a new person is not formatted as a date.
 */
const Validity = ({ isExpired, end }: { isExpired: boolean; end: number }) => (
  <p className={isExpired ? styles.ended : styles.valid}>
    <Icon of={isExpired ? TriangleAlert : Clock} size={14} />
    {isExpired ? '您的VIP已过期' : `有效期至：${FormatUtils.formatDate(end)}`}
  </p>
);

function Privileges({ allowed }: { allowed: UserPermission }) {
  // The last element names a CSS custom property and gets wrapped in var() below. Labels serve as
  // React keys and must differ. Until is_loaded is set, the values are replaced by dashes, so
  // defaults do not pass for real limits.
  const tiles: [label: string, value: string, icon: LucideIcon, hue: string][] = [
    ['收费长视频', `${allowed.can_upload_paid_long}个`, Film, '--play'],
    ['收费短视频', `${allowed.can_upload_paid_short}个`, Clapperboard, '--calm'],
    ['今日免费长视频', `${allowed.can_upload_free_long}个`, CloudUpload, '--good'],
    ['今日免费短视频', `${allowed.can_upload_free_short}个`, Upload, '--wait'],
    ['今日可发动态', `${allowed.can_post}个`, NotebookPen, '--good'],
    ['收益分成比例', `${allowed.share_ratio}%`, ChartPie, '--brand-text'],
  ];
  return (
    <Card className={styles.part}>
      <Heading>当前会员特权</Heading>
      <ul className={styles.tiles}>
        {tiles.map(([label, value, icon, hue]) => (
          <li key={label} style={{ '--hue': `var(${hue})` } as CSSProperties}>
            <IconBox of={icon} hue={`var(${hue})`} size={38} />
            <p>
              {label}
              <b>{allowed.is_loaded ? value : '--'}</b>
            </p>
          </li>
        ))}
      </ul>
    </Card>
  );
}

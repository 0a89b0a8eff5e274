/*
 * Shows the grid of tools on the profile page and the ad slot below it. The grid is drawn from one
 * fixed table, so a new tool is a new row there. The title above the grid reports its taps to the
 * parent, which counts them; nothing is counted here.
 */
import {
  ChartLine,
  Clapperboard,
  CreditCard,
  Download,
  Flame,
  History,
  IdCard,
  type LucideIcon,
  MessageSquareText,
  ReceiptText,
  ShoppingBag,
  Star,
  ThumbsUp,
  Ticket,
  UsersRound,
} from 'lucide-react';
import { ServerConfig } from '@/core/globals/server_config';
import { go, goSignedIn } from '@/core/router/go';
import { BlocObj } from '@/core/state/bloc_obj';
import { openOutside } from '@/kit/web/open_outside';
import { Icon } from '@/kit/widgets/icon';
import { Card, Heading } from '@/kit/widgets/rows';
import { AdSlot } from '@/shared/advertising/ad_slot';
import styles from './tools_card.module.css';

interface Tool {
  icon: LucideIcon;
  label: string;
  /**
   * Puts a small flame on the button; left out, there is none.
   */
  hot?: boolean;
  onTap: () => void;
}

/**
 * Most handlers are made at load, but two wait for the tap. The group link is read from the server
 * configuration then, and the card entry looks up the membership then: a member goes to the card,
 * others to the offer. Its trailing call is needed because goSignedIn returns a handler instead of
 * navigating. Downloads open without signing in.
 */
const tools: readonly Tool[] = [
  { icon: UsersRound, label: '官方群', hot: true, onTap: () => void openOutside(ServerConfig.appConfig.qun) },
  { icon: ShoppingBag, label: '我的购买', onTap: goSignedIn('/my/buy') },
  { icon: CreditCard, label: '会员卡', onTap: () => goSignedIn(BlocObj.user.isVip ? '/my/vipcard' : '/my/vip')() },
  { icon: Clapperboard, label: '我的作品', onTap: goSignedIn('/my/works') },
  { icon: ChartLine, label: '视频收益', onTap: goSignedIn('/my/video_paid') },
  { icon: IdCard, label: '身份卡', onTap: goSignedIn('/my/userguid') },
  { icon: Ticket, label: '兑换码', onTap: goSignedIn('/my/redeem') },
  { icon: ReceiptText, label: '订单明细', onTap: goSignedIn('/my/transaction') },
  { icon: History, label: '播放记录', onTap: goSignedIn('/my/playrecord') },
  { icon: Star, label: '我的收藏', onTap: goSignedIn('/my/favorite') },
  { icon: Download, label: '下载管理', onTap: go('/my/download') },
  { icon: MessageSquareText, label: '意见反馈', onTap: goSignedIn('/bugreport') },
  { icon: ThumbsUp, label: '我的点赞', onTap: goSignedIn('/my/like') },
];

/**
 * The handler sits on the whole title row, and the labels are the keys of the list, so they must
 * differ.
 */
export const ProfileToolsCard = ({ onTitleTap }: { onTitleTap: () => void }) => (
  <Card className={styles.card}>
    {/* biome-ignore lint/a11y/noStaticElementInteractions: a title to everybody but whoever taps it five times. */}
    {/* biome-ignore lint/a11y/useKeyWithClickEvents: the same. */}
    <div className={styles.title} onClick={onTitleTap}>
      <Heading>常用功能</Heading>
    </div>
    <ul>
      {tools.map(({ icon, label, hot, onTap }) => (
        <li key={label}>
          <button type="button" onClick={onTap}>
            <Icon of={icon} size={24} />
            {hot && <Icon of={Flame} size={14} filled className={styles.hot} />}
            {label}
          </button>
        </li>
      ))}
    </ul>
  </Card>
);

export const ProfileAdBanner = () => <AdSlot position="profile_center" className={styles.ads!} />;

/*
 * Renders a fixed card of membership benefits, the same for whoever opens it, from a constant list
 * of icons and texts.
 */
import { Camera, Download, Gauge, Medal, MegaphoneOff, MessageCircleMore, SquarePlay } from 'lucide-react';
import { Icon } from '@/kit/widgets/icon';
import { Card } from '@/kit/widgets/rows';
import styles from './vip_page.module.css';

/**
 * The order here is the order on the page. Titles double as React keys, so two entries must not
 * share one.
 */
const rights = [
  { icon: SquarePlay, title: '无限观看', text: '24小时畅看视频' },
  { icon: Download, title: '离线缓存', text: '断网也能观看' },
  { icon: MessageCircleMore, title: '互动参与', text: '社区评论互动' },
  { icon: Gauge, title: '高速线路', text: '专享高清线路' },
  { icon: MegaphoneOff, title: '跳过广告', text: '无需等待播放' },
  { icon: Camera, title: '上传视频', text: '分享本地视频' },
];

export const VipPrivilegeSection = () => (
  <Card className={styles.part}>
    <h2 className={styles.crest}>
      <Icon of={Medal} />
      VIP专享权益
    </h2>
    <ul className={styles.rights}>
      {rights.map(({ icon, title, text }) => (
        <li key={title}>
          <span>
            <Icon of={icon} size={24} />
          </span>
          <b>{title}</b>
          <p>{text}</p>
        </li>
      ))}
    </ul>
  </Card>
);

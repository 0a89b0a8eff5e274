/*
 * Draws one card for a video that the viewer has uploaded. The number in check picks an entry of a
 * fixed table, and that entry supplies the wording, colour and icon of the state. From the same
 * number follow the two flags that decide whether the card can be pressed, whether figures appear
 * under it and whether a spinner lies over the cover. The layout itself is left to WorkCard, which
 * receives the finished pieces.
 */
import { CircleAlert, CircleCheck, CircleQuestionMark, CircleX, Clock, Heart, Hourglass, Star } from 'lucide-react';
import { coverPath } from '@/core/foundation/picture_source';
import { isShort, VideoCheck, type VideoModel } from '@/domain/models/video';
import { PlayMark } from '@/kit/widgets/own_icons';
import { Spinner } from '@/kit/widgets/spinner';
import { Cover } from '@/shared/cards/cover';
import { Title } from '@/shared/cards/title';
import { yuan } from '@/shared/money/money';
import { playVideo } from '@/shared/player/open_video';
import styles from './video_work_card.module.css';
import { WorkCard, type WorkState } from './work_card';

const { published, rejected, inReview, waitingForTranscoding, transcoding, transcodingFailed } = VideoCheck;

/**
 * Keyed by the value of check. The entry for transcoding has no icon on purpose: WorkCard puts a
 * spinner into the chip where the icon is missing.
 */
const states: Readonly<Record<number, WorkState>> = {
  [published]: { text: '已发布', look: 'good', icon: CircleCheck },
  [inReview]: { text: '待审核', look: 'wait', icon: Clock },
  [rejected]: { text: '审核未通过', look: 'bad', icon: CircleX },
  [waitingForTranscoding]: { text: '待转码', look: 'calm', icon: Hourglass },
  [transcoding]: { text: '转码中', look: 'calm' },
  [transcodingFailed]: { text: '转码失败', look: 'bad', icon: CircleAlert },
};
const unknown: WorkState = { text: '已发布', look: 'off', icon: CircleQuestionMark };

export function VideoWorkCard({ video }: { video: VideoModel }) {
  const { title, image, check, duration, price, played, add_time, ext_info: info } = video;
  const state = states[check] ?? unknown;
  // Only a published video gets a press handler, a playable cover and its three counts; in any
  // other state WorkCard receives undefined for these and leaves them out.
  const isOut = check === published;
  // True while the file is waiting for or going through transcoding. The cover then shows the
  // spinner and hides the length, so a duration of 95 appears only once the state is another one,
  // and a duration of 0 never does.
  const isMade = check === waitingForTranscoding || check === transcoding;
  return (
    <WorkCard
      title={title}
      state={state}
      time={add_time}
      onPress={isOut ? () => playVideo(video) : undefined}
      picture={
        <Cover
          playable={isOut}
          className={isShort(video) ? styles.tall : styles.wide}
          path={coverPath(image, 1)}
          seconds={duration > 0 && !isMade ? duration : undefined}
        >
          {isMade && (
            <span className={styles.making}>
              <Spinner size={20} />
              {state.text}
            </span>
          )}
        </Cover>
      }
      words={
        <>
          <Title>{title.trim()}</Title>
          {price > 0 ? <b className={styles.price}>¥ {yuan(price)}</b> : <span className={styles.free}>免费</span>}
        </>
      }
      figures={
        isOut
          ? [
              { icon: PlayMark, count: played, label: '播放' },
              { icon: Heart, count: info.like_count, label: '点赞' },
              { icon: Star, count: info.favorites_count, label: '收藏' },
            ]
          : undefined
      }
    />
  );
}

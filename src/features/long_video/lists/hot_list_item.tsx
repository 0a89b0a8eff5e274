/*
 * Draws one row of a ranking: the video with its place, its likes and its plays. Lists take
 * `drawRanked` as their row callback and pass the index as the rank, which travels down to the
 * mark in the corner of the cover. The likes come from the shared viewer marks, looked up by the
 * video's hash, and not from a count kept here.
 */
import { Flame, Heart, Trophy, UserRound } from 'lucide-react';
import { marks, useLikes } from '@/core/state/viewer_marks';
import { FormatUtils } from '@/core/utils/format_utils';
import type { VideoModel } from '@/domain/models/video';
import { Icon } from '@/kit/widgets/icon';
import { Mark, PaidMark, RankMark, StateChip } from '@/kit/widgets/marks';
import { NameLine, Words } from '@/kit/widgets/rows';
import { VideoRow } from '@/shared/cards/video_row';
import { openVideo } from '@/shared/player/open_video';
import { isHot } from '../widgets/is_hot';
import styles from './hot_list.module.css';

const medals = ['top1', 'top2', 'top3'] as const;

/**
 * Ranks 0 to 2 find a medal and read TOP1 to TOP3. From rank 3 on the lookup gives undefined, so
 * the plain mark is drawn with 4 and upwards.
 */
function Place({ rank }: { rank: number }) {
  const medal = medals[rank];
  if (!medal) return <RankMark rank={rank + 1} />;
  return (
    <Mark look={medal} icon={Trophy}>
      TOP{rank + 1}
    </Mark>
  );
}

/** A video with its place in a ranking; `rank` counts from 0. */
function HotListItem({ video, rank }: { video: VideoModel; rank: number }) {
  const { user_name } = video.ext_info;
  const { count: likes } = useLikes(marks.likedVideo(video.hash), video.ext_info);
  return (
    <VideoRow
      video={video}
      width={150}
      height={100}
      markLeft={<Place rank={rank} />}
      mark={video.price > 0 && <PaidMark />}
      onPress={() => void openVideo(video)}
    >
      <div className={styles.facts}>
        <p>
          <StateChip look="bad" icon={Heart}>
            {FormatUtils.formatNum(likes)}点赞
          </StateChip>
          {isHot(video) && (
            <StateChip look="wait" icon={Flame}>
              热门
            </StateChip>
          )}
        </p>
        <NameLine apart className={styles.by}>
          <Icon of={UserRound} size={13} />
          <Words>{user_name}</Words>
          {FormatUtils.formatNum(video.played)}播放
        </NameLine>
      </div>
    </VideoRow>
  );
}

/**
 * A plain function that returns an element, so a list can call it for a row; the hooks run inside
 * HotListItem, where React allows them.
 */
export const drawRanked = (video: VideoModel, rank: number) => <HotListItem video={video} rank={rank} />;

import type { ReactNode } from 'react';
import { navigator } from '@/core/router/navigator';
import type { VideoModel } from '@/domain/models/video';
import type { PagedList } from '@/kit/paged/paged_list';
import { VideoCard } from '@/shared/cards/video_card';

interface ShortVideoCardProps {
  video: VideoModel;
  at: number;
  /** The player goes on with what follows here. */
  list: PagedList<VideoModel>;
  /** More arguments for the player, such as where the list itself goes on. */
  more?: () => object;
  mark?: ReactNode;
  /** Under the title, in place of the counts. */
  note?: ReactNode;
}

/** A short video in a grid; it opens the player at its place in the list. */
export const ShortVideoCard = ({ video, at, list, more, mark, note }: ShortVideoCardProps) => (
  <VideoCard
    look="cell"
    video={video}
    markLeft={mark}
    note={note}
    testId="short_video_card"
    onPress={() =>
      void navigator.push('/shortvideo_player', {
        videoModel: video,
        videoList: list.state.items.slice(at + 1),
        ...more?.(),
      })
    }
  />
);

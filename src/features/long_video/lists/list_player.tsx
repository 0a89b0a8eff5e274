/*
 * Draws a video in a list that plays in place, with a bar for its author, favourites and likes
 * below it. ListPlayer owns one controller and shares it: the film part reports to it how much is
 * seen and starts playback, while the bar uses it only to open the video's own page. What the film
 * part shows follows from two stores, the controller with its play code and the film with its
 * player. An event from the bus can stop playback from outside.
 */
import { Bookmark, Heart, type LucideIcon } from 'lucide-react';
import { memo, useEffect, useRef } from 'react';
import { Application } from '@/core/foundation/event_bus';
import { StopPlayLongVideoEvent } from '@/core/foundation/events';
import { coverPath } from '@/core/foundation/picture_source';
import type { VideoCore } from '@/core/playback/engine/video_core';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { marks, useLikes, useMarkCount } from '@/core/state/viewer_marks';
import { FormatUtils } from '@/core/utils/format_utils';
import type { VideoModel } from '@/domain/models/video';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { useVisibleFraction } from '@/kit/visibility/visibility';
import { Icon } from '@/kit/widgets/icon';
import { PaidMark } from '@/kit/widgets/marks';
import { Cover } from '@/shared/cards/cover';
import { openPerson } from '@/shared/people/open_person';
import { UserAvatar } from '@/shared/people/user_avatar';
import { viewerActions } from '@/shared/people/viewer_actions';
import { CantPlay } from '@/shared/player/cant_play/cant_play';
import { FaultView } from '@/shared/player/controls/fault_view';
import { FilmOnItsWay } from '@/shared/player/controls/film_on_its_way';
import { Silence } from '@/shared/player/controls/silence';
import { LongFormVideoView } from '@/shared/player/long_form/long_form_video_view';
import styles from './list_player.module.css';
import { ListPlayerController } from './list_player_controller';

/** A long video that plays where it stands. */
export const ListPlayer = memo(({ video }: { video: VideoModel }) => {
  const controller = useOwned(() => new ListPlayerController(video));
  // Lets other parts of the app silence this film through the bus. The cleanup ends the
  // subscription, or the bus would go on calling a controller whose row is gone.
  useEffect(() => {
    const stop = Application.eventBus.on(StopPlayLongVideoEvent, () => controller.stop());
    return () => {
      stop();
    };
  }, [controller]);
  return (
    <article aria-label={video.title} data-testid="list_player">
      <Film controller={controller} video={video} />
      <Bar video={video} onOpen={() => void controller.open()} />
    </article>
  );
});

/**
 * Has three faces. A code other than 1 shows what it takes to watch; with code 1 there is either a
 * cover to tap or, once `isShown` is set, the running film. The measured element carries the same
 * ref in each of them.
 */
function Film({ controller, video }: { controller: ListPlayerController; video: VideoModel }) {
  const { isShown, code } = useStore(controller);
  // This `isShown` belongs to the film and is renamed, because the controller's flag of the same
  // name means only that the film has taken the place of the cover. The title is marked as leaving
  // when both are true.
  const { player, isShown: hasPicture } = useStore(controller.film);
  const place = useRef<HTMLDivElement>(null);
  // The controller needs this to stop a film that is scrolled away: once more than 0.8 has been
  // seen, falling to 0.8 or less stops it, and 0 also releases the player.
  useVisibleFraction(place, (fraction) => controller.see(fraction));
  // Scrolling and starting go on together. With 0.5 of the film seen at the tap, the controller
  // notes that it has not arrived yet, so the low fractions reported during the smooth scroll
  // don't stop it; only after passing 0.8 can it be stopped by scrolling.
  const start = () => {
    place.current?.scrollIntoView({ block: 'center', behavior: 'smooth' });
    void controller.start();
  };
  // Serves twice: alone while there is no player yet, and then as the placeholder that the
  // player's view is given.
  const cover = <KxCachedImage path={coverPath(video.image, 2)} className={styles.cover} />;
  // Unlocking calls `start` again, which checks anew whether the video may be played, whereas a
  // preview sets the code to 1 without that check.
  if (code !== 1)
    return (
      <div ref={place} className={styles.film}>
        <KxCachedImage path={coverPath(video.image, 2)} placeholder="largePoster" className={styles.cover} />
        <div className={styles.offer}>
          <CantPlay
            video={video}
            code={code}
            onPreview={() => void controller.preview()}
            onUnlock={() => void controller.start()}
          />
        </div>
      </div>
    );
  return (
    <div ref={place} className={styles.film}>
      {isShown && (player ? <LongFormVideoView player={player} placeholder={cover} /> : cover)}
      {isShown ? (
        <>
          <button
            type="button"
            className={styles.tap}
            aria-label={`打开${video.title}`}
            onClick={() => void controller.open()}
          />
          {player && <Progress core={player.core} />}
          {player ? <FaultView core={player.core} /> : <FilmOnItsWay />}
          {player && <Silence core={player.core} />}
        </>
      ) : (
        <button type="button" className={styles.tap} aria-label={`播放${video.title}`} onClick={start}>
          <Cover
            large
            playable
            className={styles.cover}
            path={coverPath(video.image, 2)}
            placeholder="largePoster"
            plays={video.played}
            seconds={video.duration}
            mark={video.price > 0 && <PaidMark />}
          />
        </button>
      )}
      <b className={styles.title} data-leaves={(isShown && hasPicture) || undefined}>
        <span>{video.title}</span>
      </b>
    </div>
  );
}

/** Follows the film without drawing anything again. */
function Progress({ core }: { core: VideoCore }) {
  const line = useRef<HTMLElement>(null);
  // Writes the width straight into the element's style, since a state update for every change of
  // position would render the component again each time.
  useEffect(() => {
    const show = () => {
      const { position, duration } = core.state;
      // Position 30 of 120 gives scaleX(0.25). Until the duration is known it is 0, and the line
      // stays empty instead of dividing by zero.
      line.current!.style.transform = `scaleX(${duration > 0 ? position / duration : 0})`;
    };
    // Draws the present position first, so that a line mounted in the middle of a film doesn't
    // wait for the next change.
    show();
    return core.subscribe(show);
  }, [core]);
  return <i ref={line} className={styles.progress} />;
}

interface ToggleProps {
  icon: LucideIcon;
  isOn: boolean;
  count: number;
  word: string;
  onPress: () => void;
}

/**
 * A count of 0 shows the word in its place. The label for screen readers stays the word, and
 * `aria-pressed` tells whether it is on.
 */
const Toggle = ({ icon, isOn, count, word, onPress }: ToggleProps) => (
  <button type="button" className={styles.toggle} aria-label={word} aria-pressed={isOn} onClick={onPress}>
    <Icon of={icon} size={18} filled={isOn} />
    {count > 0 ? FormatUtils.formatNum(count) : word}
  </button>
);

/**
 * The marks are looked up by the video's hash, with the numbers that came with the video handed in
 * beside it. A press passes on the opposite of the current mark, so the action receives the wanted
 * state and not a bare toggle.
 */
function Bar({ video, onOpen }: { video: VideoModel; onOpen: () => void }) {
  const { hash, add_time, ext_info } = video;
  const { user_id, user_name } = ext_info;
  const likes = useLikes(marks.likedVideo(hash), ext_info);
  const favourites = useMarkCount(marks.favouritedVideo(hash), ext_info.is_favorites, ext_info.favorites_count);
  return (
    <div className={styles.bar}>
      <button type="button" className={styles.free} aria-label={`打开${video.title}`} onClick={onOpen} />
      <button type="button" className={styles.author} onClick={() => openPerson({ videoModel_ExtInfo: ext_info })}>
        <UserAvatar id={user_id} />
        <span>
          <b>{user_name}</b>
          <small>{FormatUtils.formatTime(Math.round(add_time / 1000))}</small>
        </span>
      </button>
      <Toggle
        icon={Bookmark}
        word="收藏"
        {...favourites}
        onPress={() => viewerActions.favourite(hash, !favourites.isOn)}
      />
      <Toggle icon={Heart} word="点赞" {...likes} onPress={() => viewerActions.like(hash, !likes.isOn)} />
    </div>
  );
}

/*
 * Shows a film with its details and recommendations below, and ties playback to the life of the
 * page. One LongVideoPlayerController, owned by the page, holds the video, the permission, the
 * advertisement flag and the player; the parts read it through useStore and send the viewer's
 * choices back to it. PlayerArea picks the offer, the advertisement, the player or a waiting
 * cover, while About shows the rest. Hiding the page or leaving the app pauses the film, and going
 * back hands its position to the opener.
 */
import { type ReactNode, useEffect, useLayoutEffect, useRef } from 'react';
import { coverPath } from '@/core/foundation/picture_source';
import { navigator } from '@/core/router/navigator';
import { type RouteProps, useEntry } from '@/core/router/page';
import { useRenewal } from '@/core/router/use_renewal';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import type { VideoModel } from '@/domain/models/video';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { Arrival } from '@/kit/widgets/arrival';
import { BackButton } from '@/kit/widgets/back_button';
import { Later } from '@/kit/widgets/later';
import { ErrorView } from '@/kit/widgets/status_view';
import { phone } from '@/platform/phone';
import { AdSlot } from '@/shared/advertising/ad_slot';
import { CantPlay } from '@/shared/player/cant_play/cant_play';
import { AboutSoon } from './about_soon';
import styles from './long_video_play_page.module.css';
import { LongVideoPlayerController, prerollAd } from './long_video_player_controller';
import { LongVideoPrerollAd } from './long_video_preroll_ad';
import area from './player_area.module.css';
import { RecommendVideoList } from './recommend_video_list';
import { VideoInfoPanel } from './video_info_panel';
import { LookingForFilm, VideoCover, VideoPlayerSection } from './video_player_section';
import { VideoTags } from './video_tags';
import { VideoUserInfo } from './video_user_info';

const openTag = (tag: string): void => void navigator.push('/tag', { tag, isLong: true });

/** Where a long video is watched. */
export function LongVideoPlayPage({ args }: RouteProps<'/longvideo_player'>) {
  const entry = useEntry();
  const controller = useOwned(() => new LongVideoPlayerController());
  const { videoModel: video, isLoading, errorMessage, canRetry } = useStore(controller);

  // New args start the lookup again on the same controller; the retry button below makes the same
  // call.
  useEffect(() => {
    void controller.initialize(args);
  }, [controller, args]);
  // A layout effect runs before the browser paints, so the back guard is in place before the page
  // can be seen.
  useLayoutEffect(() => {
    entry.barIcons.value = 'light';
    // Whoever opened the page learns where the film stands, whichever way it is left.
    entry.backGuard = () => {
      // The close data is read at this moment, so it carries the latest position. Returning
      // undefined from the controller means that no video was ever shown.
      entry.close(controller.getCloseData());
      return true;
    };
  }, [controller, entry]);
  useEffect(() => {
    const stops = [
      entry.isVisible.subscribe(() => {
        // Hidden but still open means that something else covers the page. A page that is closing
        // is not paused here.
        if (!entry.isVisible.value && entry.isOpen) controller.pausePlayback('route_push_next');
      }),
      phone.lifecycle.subscribe(() => {
        const state = phone.lifecycle.value;
        // Every state but resumed pauses, and the pause is remembered in the controller: a film
        // that becomes ready later is then only prepared, not played.
        if (state !== 'resumed') controller.pausePlayback(`app_lifecycle_${state}`);
      }),
    ];
    // Without this, a page that is gone would still send pauses to its controller.
    return () => {
      for (const stop of stops) stop();
    };
  }, [controller, entry]);

  // The controller asks only while canPlay is 2, so a renewal during a film that may play causes
  // no request.
  useRenewal(['membership'], () => controller.askForPrice(), true);

  return (
    <div className={styles.page} data-testid="long_video_page">
      <div className={styles.film}>
        {video && <PlayerArea controller={controller} video={video} />}
        <BackButton className={styles.back} />
      </div>
      {errorMessage !== '' && (
        <ErrorView
          text={errorMessage}
          retry={canRetry ? () => void controller.initialize(args) : undefined}
          action={{ text: '返回', run: () => entry.close() }}
        />
      )}
      {(isLoading || video) && (
        <Arrival fills isComing={!video} soon={<AboutSoon />}>
          {() => <About controller={controller} video={video!} />}
        </Arrival>
      )}
    </div>
  );
}

/**
 * The video is handed over separately because the controller's own videoModel may be undefined;
 * the page draws these parts with one that exists.
 */
interface PartProps {
  controller: LongVideoPlayerController;
  video: VideoModel;
}

function PlayerArea({ controller, video }: PartProps): ReactNode {
  const { canPlay, showPrerollAd, film } = useStore(controller);
  // Code 1 alone leads on to the advertisement or the film. Any other code goes to CantPlay, whose
  // two callbacks can bring the code back to 1: a preview sets it directly, an unlock has the
  // permission worked out again.
  if (canPlay !== 1)
    return (
      <>
        <KxCachedImage path={coverPath(video.image, 2)} placeholder="largePoster" className={area.cover} />
        <div className={area.offer}>
          <CantPlay
            video={video}
            code={canPlay}
            onPreview={() => controller.startPreview()}
            onUnlock={() => controller.recheckPlayPermission()}
          />
        </div>
      </>
    );
  // The key is the film's hash, so another film gets a new advertisement with its own countdown.
  const ad = showPrerollAd ? prerollAd() : undefined;
  if (ad)
    return <LongVideoPrerollAd key={video.hash} ad={ad} onLoaded={controller.prepareFilm} onSkip={controller.skipAd} />;
  // There is no film until the controller has made one, so the cover stands in until then.
  return film ? (
    <VideoPlayerSection image={video.image} film={film} />
  ) : (
    <>
      <VideoCover image={video.image} />
      <LookingForFilm />
    </>
  );
}

/** Everything below the film. */
function About({ controller, video }: PartProps) {
  const recommendList = useStore(controller, (state) => state.recommendList);
  const about = useRef<HTMLDivElement>(null);
  const scroller = useRef<HTMLDivElement>(null);
  // Remembers the film shown last. Fresh details replace the video object but keep its hash, so
  // the reader's place is kept; only a different hash scrolls both elements to 0.
  const film = useRef(video.hash);
  // Another film is read about from the top.
  useLayoutEffect(() => {
    if (film.current !== video.hash) for (const { current } of [about, scroller]) current!.scrollTop = 0;
    film.current = video.hash;
  }, [video.hash]);
  return (
    <div ref={about} className={styles.about}>
      <AdSlot position="long_video_play_page" className={styles.ad!} seed={video.id} />
      <VideoUserInfo video={video} />
      <div ref={scroller} className={styles.scroll}>
        <Later>
          <VideoInfoPanel video={video} />
          <hr className={styles.line} />
          <VideoTags tags={video.ext_info.tags} onTag={openTag} />
          <Later>
            <RecommendVideoList
              videos={recommendList}
              current={video}
              onVideo={(next) => controller.switchToVideo(next)}
              onTag={openTag}
            />
          </Later>
        </Later>
      </div>
    </div>
  );
}

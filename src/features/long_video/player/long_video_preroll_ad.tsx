/*
 * Shows the advertisement before a film, either as a picture that can be tapped or as a film with
 * its own player. A PrerollController, owned by the component, keeps the time and decides when it
 * is over; the component tells it whether the page is visible and draws its state. The same
 * Overlay lies over both forms: for a picture it is drawn here, for a film it is handed to the
 * player through the controller. The two callbacks let the page prepare the film early and start
 * it at the end.
 */
import { ChevronRight, Crown, Maximize, Megaphone, Minimize, Pause, Play, SkipForward } from 'lucide-react';
import { useEffect } from 'react';
import { navigator } from '@/core/router/navigator';
import { useVisibilityNotifier } from '@/core/router/page';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { useOwned } from '@/core/state/use_owned';
import { useStore, useValue } from '@/core/state/use_store';
import type { VideoHeaderAd } from '@/domain/models/ad';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { AdService } from '@/shared/advertising/ad_service';
import type { LongFormVideoController } from '@/shared/player/long_form/long_form_video_controller';
import { LongFormVideoView } from '@/shared/player/long_form/long_form_video_view';
import styles from './long_video_preroll_ad.module.css';
import { PrerollController, prerollPlace } from './preroll_controller';

interface LongVideoPrerollAdProps {
  ad: VideoHeaderAd;
  /** The line is free for the film. */
  onLoaded: () => void;
  /** The film may begin. */
  onSkip: () => void;
}

/** Stands in the film's place before it begins. */
export function LongVideoPrerollAd({ ad, onLoaded, onSkip }: LongVideoPrerollAdProps) {
  // The overlay callback refers to made, so it can run only after the constructor has returned.
  // The written type is needed because made appears in its own initializer.
  const controller = useOwned(() => {
    const made: PrerollController = new PrerollController(ad, onLoaded, onSkip, (player) => (
      <Overlay ad={ad} controller={made} player={player} />
    ));
    return made;
  });
  // Undefined for a picture, and also for a film advertisement whose player does not exist yet;
  // both show the picture below.
  const { player } = useStore(controller);
  const visible = useVisibilityNotifier();
  // The first call passes on the present visibility and the subscription passes on later changes.
  // While the page is unseen the controller lets no time count, so neither the 15 seconds of a
  // picture nor the limit for a film that stands still runs down.
  useEffect(() => {
    const follow = () => controller.setSeen(visible.value);
    follow();
    return visible.subscribe(follow);
  }, [controller, visible]);

  // One element with two uses: the content of the button, or the placeholder of the player.
  const picture = <KxCachedImage path={ad.image_url} fit="contain" />;
  return (
    <div className={styles.place} data-testid="preroll_ad">
      {player ? (
        <LongFormVideoView player={player} placeholder={picture} />
      ) : (
        <>
          <button
            type="button"
            className={styles.picture}
            aria-label={`广告：${ad.name}`}
            onClick={() => AdService.tapAd(ad, prerollPlace)}
          >
            {picture}
          </button>
          <Overlay ad={ad} controller={controller} />
        </>
      )}
    </div>
  );
}

interface OverlayProps {
  ad: VideoHeaderAd;
  controller: PrerollController;
  player?: LongFormVideoController;
}

function Overlay({ ad, controller, player }: OverlayProps) {
  // Undefined until the controller has worked out a time, and the number is left out until then. A
  // picture with 14,750 ms left shows 15, because the seconds are rounded up.
  const secondsLeft = useStore(controller, (state) => state.secondsLeft);
  // Read through the user's store, so somebody who becomes a member meanwhile gets the skip button
  // without a new advertisement.
  const isVip = useStore(BlocObj.user, () => UserSessionService.isVip());
  // For a member, end disposes the controller and then starts the film. Anybody else leaves full
  // screen first and is taken to the membership page; the advertisement is not ended by that.
  const skip = () => {
    if (isVip) return controller.end();
    player?.exitFullScreen();
    void navigator.push('/my/vip');
  };
  return (
    <div className={styles.overlay}>
      <span className={styles.mark}>
        <Icon of={Megaphone} size={12} />
        广告
        {secondsLeft !== undefined && <b>{secondsLeft}</b>}
      </span>
      <button type="button" className={styles.skip} onClick={skip}>
        <Icon of={isVip ? SkipForward : Crown} size={14} />
        {isVip ? '跳过广告' : '开通VIP跳过'}
      </button>
      <button type="button" className={styles.more} onClick={() => AdService.tapAd(ad, prerollPlace)}>
        了解详情
        <Icon of={ChevronRight} size={14} />
      </button>
      {player && <Controls player={player} onToggle={() => controller.togglePause()} />}
    </div>
  );
}

/**
 * Pausing goes through the controller, which acts on its Film, whereas full screen is switched on
 * the player directly.
 */
function Controls({ player, onToggle }: { player: LongFormVideoController; onToggle: () => void }) {
  // The core announces the changes, but the value is read from the player.
  const isPlaying = useStore(player.core, () => player.isPlaying);
  const isFullScreen = useValue(player.isFullScreen);
  return (
    <div className={styles.controls}>
      <IconButton label={isPlaying ? '暂停' : '播放'} onClick={onToggle}>
        <Icon of={isPlaying ? Pause : Play} size={20} filled />
      </IconButton>
      <IconButton
        label={isFullScreen ? '退出全屏' : '全屏'}
        onClick={() => (isFullScreen ? player.exitFullScreen() : player.enterFullScreen())}
      >
        <Icon of={isFullScreen ? Minimize : Maximize} size={18} />
      </IconButton>
    </div>
  );
}

/*
 * Decides what stands over a film in a column, from two stores: the controller's, with what the
 * viewer did, and the film's, with how loading goes. The first matching case wins: an offered film
 * shows nothing here, and a pause hides all loading and failure notices.
 */
import { useStore } from '@/core/state/use_store';
import { Icon } from '@/kit/widgets/icon';
import { PlayMark } from '@/kit/widgets/own_icons';
import { Spinner } from '@/kit/widgets/spinner';
import { AdService } from '../../advertising/ad_service';
import { FaultView } from '../controls/fault_view';
import { FilmOnItsWay } from '../controls/film_on_its_way';
import { Silence } from '../controls/silence';
import { filmGone } from '../film';
import { ShortFormPauseAd } from '../pause_ad/short_form_pause_ad';
import type { FilmController } from './film_controller';
import styles from './film_state.module.css';

/** From here on it is hardly the network's fault alone. */
const manyFailures = 8;

export const PausedMark = () => (
  <span className={styles.paused} data-testid="film_paused">
    <Icon of={PlayMark} size={72} />
  </span>
);

/** What the film says of itself: paused, on its way, or why it cannot go on. */
export function FilmState({ controller }: { controller: FilmController }) {
  const { isPaused, isNear, pauseAd } = useStore(controller);
  const { player, isShown, failures, isBroken, isGone, isOffered } = useStore(controller.film);
  if (isOffered) return null;
  if (isPaused)
    return (
      <>
        <PausedMark />
        {pauseAd && (
          <div className={styles.ad}>
            <ShortFormPauseAd
              ad={pauseAd}
              onClose={() => controller.closePauseAd()}
              onTap={() => {
                // Closing clears the store, but this render's pauseAd constant still holds the ad,
                // so follow gets it afterwards.
                controller.closePauseAd();
                AdService.follow(pauseAd);
              }}
            />
          </div>
        )}
      </>
    );
  // A film that is gone shows that message even if failures were counted. While failures are above
  // zero, the retry notice takes the place of FaultView; 8 failures still give the milder wording,
  // 9 the stronger one. The last case waits for isNear, so a neighbour whose turn has not come
  // shows no sign of loading.
  return (
    <>
      {isGone ? (
        <p className={styles.waiting} role="status">
          {filmGone}
        </p>
      ) : failures > 0 ? (
        <p className={styles.waiting} role="status">
          <Spinner size={16} />
          {failures > manyFailures ? '视频暂时无法播放，仍在重试' : '网络不给力，正在重新连接'}
        </p>
      ) : isShown || isBroken ? (
        player && <FaultView core={player.core} />
      ) : (
        isNear && <FilmOnItsWay />
      )}
      {player && <Silence core={player.core} />}
    </>
  );
}

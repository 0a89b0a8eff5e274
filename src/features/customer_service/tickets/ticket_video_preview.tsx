/*
 * Plays one video on a route of its own that fades in over the current page. `showTicketVideo`
 * pushes the route; the preview on it makes the player, which starts by itself, and shows title,
 * subtitle and a close button. For as long as the preview is mounted it also changes the bar icons
 * of its route entry.
 */
import { X } from 'lucide-react';
import { useEffect } from 'react';
import { useEntry } from '@/core/router/page';
import { useOwned } from '@/core/state/use_owned';
import { pushFadeRoute } from '@/kit/pictures/fade_route';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { LongFormVideoController } from '@/shared/player/long_form/long_form_video_controller';
import { LongFormVideoView } from '@/shared/player/long_form/long_form_video_view';
import styles from './ticket_video_preview.module.css';

interface TicketVideo {
  /** A path of the phone or an address of the network. */
  source: string;
  title: string;
  subtitle: string;
}

/** Plays one short video over the page. */
export const showTicketVideo = (video: TicketVideo): void => {
  pushFadeRoute('ticket_video', () => <TicketVideoPreview {...video} />, { seeThrough: true });
};

const buffer = { min: 25_000, max: 6_553_600, beforePlayback: 3_000, afterRebuffer: 6_000 };

function TicketVideoPreview({ source, title, subtitle }: TicketVideo) {
  const entry = useEntry();
  const player = useOwned(
    () => new LongFormVideoController({ path: source, autoplay: true, fit: 'contain', controls: 'bar', buffer }),
  );
  useEffect(() => {
    // The former value has to be read before the assignment, or 'light' would be remembered
    // instead. The cleanup puts it back when the preview goes, so no default is assumed.
    const former = entry.barIcons.value;
    entry.barIcons.value = 'light';
    return () => {
      entry.barIcons.value = former;
    };
  }, [entry]);
  return (
    <section className={styles.view} data-theme="dark" aria-label="视频">
      <header>
        <div>
          <strong>{title}</strong>
          <small>{subtitle}</small>
        </div>
        <IconButton label="关闭" onClick={() => entry.close()}>
          <Icon of={X} size={24} />
        </IconButton>
      </header>
      <div className={styles.stage}>
        <div className={styles.frame}>
          <LongFormVideoView player={player} />
        </div>
      </div>
    </section>
  );
}

import { useEffect, useState } from 'react';
import { Application } from '@/core/foundation/event_bus';
import { BottomNavTo, StopPlayLongVideoEvent } from '@/core/foundation/events';
import { Tab } from '@/core/router/home_tabs';
import { AnnouncementService } from '@/core/services/advertising/announcement_service';
import { NoticeCapsule } from '@/kit/sliding/notice_capsule';
import { KeptPlace } from '@/kit/visibility/kept_place';
import { MarkedTexts } from '@/shared/notices/marked_text';
import styles from './long_video_marquee.module.css';

/** The notices for the top of the games, or their content where they have no title. */
async function loadTexts(): Promise<string[]> {
  const service = AnnouncementService.instance;
  if (!service.hasData) await service.fetchAnnouncements();
  return service
    .getGameBannerAnnouncements()
    .map(({ title, content }) => title || content)
    .filter((text) => text !== '');
}

function openGames(): void {
  Application.eventBus.fire(new StopPlayLongVideoEvent());
  Application.eventBus.fire(new BottomNavTo(Tab.game));
}

/** News of the games on one moving line, which leads there; takes no room while there are none. */
export function LongVideoMarquee() {
  const [texts, setTexts] = useState<readonly string[]>();
  useEffect(() => {
    let isThere = true;
    loadTexts()
      .catch(() => [])
      .then((loaded) => isThere && setTexts(loaded));
    return () => {
      isThere = false;
    };
  }, []);
  return (
    <KeptPlace isComing={!texts} isFull={texts !== undefined && texts.length > 0} className={styles.place!}>
      {() => (
        <NoticeCapsule onPress={openGames}>
          <MarkedTexts texts={texts!} />
        </NoticeCapsule>
      )}
    </KeptPlace>
  );
}

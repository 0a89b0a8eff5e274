/*
 * Draws the words that lie over a short video: a label on paid ones, the maker's name, the title,
 * up to four tags and a line of advertising. The name leads to the person and a tag to its own
 * page, while a tap on the title only switches state kept here.
 */
import { useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { marks, useMark } from '@/core/state/viewer_marks';
import type { VideoModel } from '@/domain/models/video';
import { openPerson } from '@/shared/people/open_person';
import styles from './about_video.module.css';
import { BottomTextAd } from './bottom_text_ad';

/** Who made the video, what it is called, and its tags. */
export function AboutVideo({ video }: { video: VideoModel }) {
  const { title, preview_time, ext_info: info } = video;
  // Each tap on the title turns this round; aria-expanded passes it on.
  const [isWhole, setWhole] = useState(false);
  // Drawn again as soon as it is bought.
  useMark(marks.boughtVideo(video.id), info.is_buy);
  // Worked out on each drawing, after the mark above has been subscribed to. With the answer 2 the
  // label shows, and a preview_time of 30 adds 试看30秒 to it; 0 adds nothing.
  const isLimited = UserSessionService.mayPlay(video) === 2;
  return (
    <div className={styles.about}>
      {isLimited && <span className={styles.paid}>付费视频{preview_time > 0 && ` · 试看${preview_time}秒`}</span>}
      <button
        type="button"
        className={styles.name}
        onClick={() => openPerson({ user_id: info.user_id, videoModel_ExtInfo: info })}
      >
        @{info.user_name}
      </button>
      <button type="button" className={styles.title} aria-expanded={isWhole} onClick={() => setWhole(!isWhole)}>
        {title}
      </button>
      {info.tags.length > 0 && (
        <ul>
          {info.tags.slice(0, 4).map((tag) => (
            <li key={tag}>
              <button type="button" onClick={() => void navigator.push('/tag', { tag })}>
                <span># {tag}</span>
              </button>
            </li>
          ))}
        </ul>
      )}
      <BottomTextAd videoId={video.id} />
    </div>
  );
}

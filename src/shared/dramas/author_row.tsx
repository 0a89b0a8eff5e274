/*
 * Shows who made a drama and leads to that person's page. `AiDramaAuthor.isAvailable` decides
 * twice: the row picks a button or a plain paragraph by it, and `openAuthor` asks again, as it
 * also accepts a missing author.
 */
import { UserSessionService } from '@/core/services/user_session_service';
import { AiDramaAuthor } from '@/domain/models/ai_drama/drama';
import { ownTap } from '../cards/card_frame';
import { openPerson } from '../people/open_person';
import { UserAvatar } from '../people/user_avatar';
import styles from './author_row.module.css';

/** Opens the author's page, for those who are signed in. */
export function openAuthor(author: AiDramaAuthor | undefined): void {
  // Availability comes first, so nobody is asked to sign in for an author who cannot be opened.
  // The callback repeats the whole call.
  if (AiDramaAuthor.isAvailable(author) && UserSessionService.checkLogin(() => openAuthor(author)))
    openPerson({ user_id: author.userId });
}

export const AuthorAvatar = ({ author, size }: { author: AiDramaAuthor | undefined; size: number }) => {
  // A missing author becomes id 0 without a picture; an address of blanks counts as none.
  const { userId, userAvatar } = author ?? { userId: 0, userAvatar: '' };
  return <UserAvatar id={userId} address={userAvatar.trim() || undefined} size={size} />;
};

/** Who made a drama, under its title. */
export function AiDramaAuthorRow({ author }: { author: AiDramaAuthor }) {
  const content = (
    <>
      <AuthorAvatar author={author} size={18} />
      <span>{author.userName}</span>
    </>
  );
  if (!AiDramaAuthor.isAvailable(author)) return <p className={styles.row}>{content}</p>;
  return (
    <button type="button" className={`${styles.row} ${ownTap}`} onClick={() => openAuthor(author)}>
      {content}
    </button>
  );
}

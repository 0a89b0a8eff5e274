/*
 * Draws one companion as a button, with marks on the picture and the name and a line of text below
 * it. The look decides which marks appear, while the words come from the shared text helpers,
 * whose fallbacks fill gaps in the role. Tap and long press hand the role back to the caller; the
 * card itself opens nothing.
 */
import { Heart } from 'lucide-react';
import { FormatUtils } from '@/core/utils/format_utils';
import type { AIRole } from '@/domain/models/companion';
import { useHold } from '@/kit/fingers/use_hold';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { Icon } from '@/kit/widgets/icon';
import { NoFace } from './role_avatar';
import styles from './role_card.module.css';
import { description, statusLabel } from './role_texts';

interface RoleCardProps {
  role: AIRole;
  /** `public` shows how many have collected it; `own` only what it is like. */
  look: 'public' | 'own';
  onOpen: (role: AIRole) => void;
  /** A long press. */
  onHold?: (role: AIRole) => void;
}

/** One companion in a grid of two columns. */
export function RoleCard({ role, look, onOpen, onHold }: RoleCardProps) {
  // Without onHold the hook gets undefined, not a function that does nothing. Its result is spread
  // after onClick on the button, so a handler of the same name from the hook would replace the one
  // written there.
  const hold = useHold(onHold && (() => onHold(role)));
  // Both looks show the status label, the public one beside the name and the other on the picture,
  // each with its own word for a role that yields none.
  const isPublic = look === 'public';
  return (
    <button type="button" className={styles.card} onClick={() => onOpen(role)} {...hold}>
      <span className={styles.picture}>
        <KxCachedImage path={role.avatar} fadeIn={100} errorView={<NoFace size={48} />} />
        {isPublic && <em className={styles.online}>ONLINE</em>}
        {isPublic && role.collect_count > 0 && (
          <span className={styles.count}>
            <Icon of={Heart} size={10} filled />
            {FormatUtils.formatNum(role.collect_count)}
          </span>
        )}
        {!isPublic && <em className={styles.badge}>{statusLabel(role, '在线')}</em>}
      </span>
      <span className={styles.words}>
        <span>
          <b>{role.nickname}</b>
          {isPublic && <small>{statusLabel(role, 'ONLINE')}</small>}
        </span>
        <span className={styles.line}>{description(role)}</span>
      </span>
    </button>
  );
}

/*
 * Draws one card from the shared access store: a skeleton while the first answer is awaited, a
 * retry button when that asking failed, and otherwise the texts and price that accessTexts makes
 * from the rights and plans. The card asks for nothing when it appears, so whoever shows it has to
 * have called refresh on the store. What a tap changes in the store comes back through useStore,
 * so the cards on screen change together.
 */
import { ArrowRight, RefreshCw, Sparkles, Timer, Wallet, Zap } from 'lucide-react';
import { useErrand } from '@/core/router/errand';
import { navigator } from '@/core/router/navigator';
import { useStore } from '@/core/state/use_store';
import { ToastService } from '@/kit/toast/toast_service';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { SkeletonLoader } from '@/kit/widgets/skeleton';
import { accessTexts } from './access_texts';
import { aiAccess } from './ai_access';
import styles from './ai_access_card.module.css';
import { showAIAccessDialog } from './ai_access_dialog';
import { ensureAIAccess } from './ensure_ai_access';

interface AIAccessStatusCardProps {
  /** Says what there is to gain, to whoever may not talk yet. */
  offer: string;
  /** Tells whoever may talk where to go. */
  wayOn: string;
  compact?: boolean;
}

/** Where the person stands with the companions, and the next step. */
export function AIAccessStatusCard({ offer, wayOn, compact }: AIAccessStatusCardProps) {
  const { access, plans, loading, failed } = useStore(aiAccess);
  const errand = useErrand();
  if (loading) return <SkeletonLoader height={180} radius={16} className={styles.waiting} />;
  // The store sets failed when an answer is missing while loading is still true, so a later
  // failure leaves the card with the rights known before. A tap turns loading on again, and the
  // skeleton takes the place of this button.
  if (failed)
    return (
      <button type="button" className={styles.unknown} onClick={() => void aiAccess.refresh()}>
        <Icon of={RefreshCw} size={16} />
        AI 权益状态获取失败，点击重试
      </button>
    );
  const texts = accessTexts(access, plans);
  // The errand is the same one whose value keeps the button busy below. The boolean that
  // ensureAIAccess gives is dropped, as the card is redrawn from the store.
  const primary = () => (access.has_access ? ToastService.show(wayOn) : void ensureAIAccess(errand, offer));
  // During a trial the dialog is opened directly: ensureAIAccess returns early for whoever has
  // access and would show no offer.
  const secondary = () =>
    void (access.access_type === 'free_trial'
      ? showAIAccessDialog('试用体验中也可直接开通 AI 女友月卡')
      : navigator.push('/my/recharge'));
  return (
    <section className={`${styles.card} ${compact ? styles.compact : ''}`} aria-label={texts.title}>
      <header>
        <em>{texts.badge}</em>
        <Icon of={access.has_access ? Zap : Sparkles} size={18} />
      </header>
      <div className={styles.middle}>
        <div>
          <h2>{texts.title}</h2>
          <p>{texts.subtitle}</p>
          <span className={styles.pill}>
            <Icon of={Timer} size={12} />
            {texts.pill}
          </span>
        </div>
        <div className={styles.price}>
          <strong>{texts.price}</strong>
          <small>{texts.hint}</small>
        </div>
      </div>
      <footer>
        {texts.secondary && (
          <Button look="plain" size="middle" className={styles.second} onClick={secondary}>
            <Icon of={Wallet} size={16} />
            {texts.secondary}
          </Button>
        )}
        <Button size="middle" className={styles.first} busy={errand.value} onClick={primary}>
          {texts.primary}
          <Icon of={ArrowRight} size={16} />
        </Button>
      </footer>
    </section>
  );
}

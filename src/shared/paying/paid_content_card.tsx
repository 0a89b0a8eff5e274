import { Film } from 'lucide-react';
import type { ReactNode } from 'react';
import { Icon } from '@/kit/widgets/icon';
import { Spinner } from '@/kit/widgets/spinner';
import { yuan } from '../money/money';
import styles from './paid_content_card.module.css';

interface PaidContentCardProps {
  /** The line of details under the badge. */
  content: ReactNode;
  /** Fen; without it there is nothing to buy. */
  price?: number;
  /** Fen; struck through beside a lower `price`. */
  listPrice?: number;
  /** Says why the price is lower. */
  priceTag?: string;
  buyLabel?: string;
  onBuy?: () => void;
  secondaryLabel?: string;
  onSecondary?: () => void;
  footer?: ReactNode;
  /** The offer is on its way. */
  loading?: boolean;
  /** The service is asked for what there is to pay now. */
  asking?: boolean;
  /** A purchase is running. */
  buying?: boolean;
  message?: string;
  onRetry?: () => void;
}

/** Offers something for sale over a player. It only draws what it is given. */
export function PaidContentCard({
  content,
  price,
  listPrice,
  priceTag,
  buyLabel = '立即购买',
  onBuy,
  secondaryLabel,
  onSecondary,
  footer,
  loading = false,
  asking = false,
  buying = false,
  message,
  onRetry,
}: PaidContentCardProps) {
  const isReduced = price !== undefined && listPrice !== undefined && listPrice > price;
  return (
    <div className={styles.room}>
      <section className={styles.card} aria-label="付费精选">
        <h3 className={styles.badge}>
          <Icon of={Film} size={14} />
          付费精选
        </h3>
        <div className={styles.content}>{content}</div>
        {loading && price === undefined && (
          <div className={styles.wait} role="status" aria-label="加载中">
            <Spinner size={22} />
          </div>
        )}
        {price !== undefined && (
          <p className={styles.price}>
            {isReduced && <s>¥{yuan(listPrice)}</s>}
            <b data-long={yuan(price).length > 8}>¥{yuan(price)}</b>
            {isReduced && priceTag && <span>{priceTag}</span>}
          </p>
        )}
        {footer}
        {message && <p className={styles.message}>{message}</p>}
        {price !== undefined && (
          <div className={styles.buttons}>
            {secondaryLabel && (
              <button
                type="button"
                data-testid="paid_content_secondary"
                className={styles.button}
                disabled={buying || !onSecondary}
                onClick={onSecondary}
              >
                {secondaryLabel}
              </button>
            )}
            <button
              type="button"
              data-testid="paid_content_buy"
              className={`${styles.button} ${styles.gold}`}
              disabled={buying || asking || loading || !onBuy}
              aria-busy={asking || loading}
              onClick={onBuy}
            >
              {(asking || loading) && <Spinner size={14} />}
              {buying ? '购买中…' : buyLabel}
            </button>
          </div>
        )}
        {price === undefined && !loading && onRetry && (
          <button type="button" className={`${styles.button} ${styles.gold}`} onClick={onRetry}>
            重试
          </button>
        )}
      </section>
    </div>
  );
}

/*
 * Shows the offer for a locked episode and starts the payment. A PurchaseController made here
 * holds offer, progress and error, and the card is drawn from its state. Offers are loaded on
 * mount, on each new visit, after a renewal of money or membership, and on retry.
 */
import { BadgeCheck, Clock } from 'lucide-react';
import { useEffect } from 'react';
import { useRenewal } from '@/core/router/use_renewal';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { FormatUtils } from '@/core/utils/format_utils';
import { AiDramaBuyInfo } from '@/domain/models/ai_drama/answers';
import { Icon } from '@/kit/widgets/icon';
import { yuan } from '@/shared/money/money';
import { PaidContentCard } from '@/shared/paying/paid_content_card';
import { PurchaseController } from './purchase_controller';
import styles from './purchase_panel.module.css';

interface AiDramaPurchasePanelProps {
  dramaId: number;
  episodeId: number;
  /** Each one sees what it costs now. */
  visits: number;
  /**
   * Means that the service should be asked again, not that money was paid: the controller also
   * calls it after one kind of refusal.
   */
  onPurchased: () => void;
  onOpenEpisodes: () => void;
}

/** What a locked episode costs, and the way to it. */
export function AiDramaPurchasePanel({
  dramaId,
  episodeId,
  visits,
  onPurchased,
  onOpenEpisodes,
}: AiDramaPurchasePanelProps) {
  const purchase = useOwned(() => new PurchaseController(dramaId, episodeId, onPurchased));
  // biome-ignore lint/correctness/useExhaustiveDependencies: each visit asks anew
  useEffect(() => void purchase.load(), [purchase, visits]);
  // load returns at once while a load or a payment is running, so a renewal that arrives in the
  // middle starts nothing twice.
  useRenewal(['money', 'membership'], () => purchase.load(), true);
  const { offer, loading, buying, error } = useStore(purchase);
  // An offer already at hand stays visible during a new load. The words about loading or a missing
  // price only appear without one.
  return (
    <PaidContentCard
      content={offer ? <Facts offer={offer} /> : loading ? '正在获取购买信息' : '暂时无法获取价格'}
      price={offer?.youPrice}
      listPrice={offer?.price}
      priceTag={offer && AiDramaBuyInfo.discountLabel(offer)}
      onBuy={() => void purchase.buy()}
      secondaryLabel="选集"
      onSecondary={onOpenEpisodes}
      footer={
        offer && (
          <p className={styles.wallet}>
            余额 ¥{yuan(offer.balance)}
            {offer.mode === 2 && <span>当前可新增解锁 {offer.unlockEpisodeCount} 集</span>}
          </p>
        )
      }
      loading={loading}
      buying={buying}
      message={error}
      onRetry={() => void purchase.load()}
    />
  );
}

/**
 * Mode 2 sells the whole drama, yet the duration is still that of this one episode, so its label
 * says so. A duration of 0 is left out.
 */
const Facts = ({ offer: { mode, episode } }: { offer: AiDramaBuyInfo }) => (
  <span className={styles.facts}>
    <span>
      <Icon of={BadgeCheck} size={14} className={styles.good} />
      {mode === 2 ? '整部解锁' : `第${episode.episodeNo}集`}
    </span>
    {episode.duration > 0 && (
      <span>
        <Icon of={Clock} size={14} />
        {mode === 2 ? '本集时长' : '时长'} {FormatUtils.formatDuration(episode.duration)}
      </span>
    )}
  </span>
);

/*
 * Draws the platforms of the wallets store as a radio group and hands a choice back through
 * `wallets.select`, which asks for the new platform's money.
 */
import { useStore } from '@/core/state/use_store';
import { Words } from '@/kit/widgets/rows';
import { Spinner } from '@/kit/widgets/spinner';
import styles from './game_transfers.module.css';
import type { GameWallets } from './game_wallets';

/** Chooses the game platform; loads the list again when it is missing. */
export function PlatformSelector({ wallets }: { wallets: GameWallets }) {
  const { platforms, isLoading, selected } = useStore(wallets);
  // The spinner shows only while there is nothing to choose from; a repeated load keeps the
  // buttons in view.
  if (isLoading && platforms.length === 0)
    return (
      <p className={styles.asking} role="status">
        <Spinner size={14} brand />
        正在加载游戏平台...
      </p>
    );
  // A name that came with the route is still shown, so the person sees which platform is meant.
  if (platforms.length === 0)
    return (
      <>
        {selected.name && <p className={styles.known}>{selected.name}</p>}
        <button type="button" className={styles.retry} onClick={() => void wallets.load()}>
          游戏平台加载失败，点击重试
        </button>
      </>
    );
  // Compared by code, because `selected` may be built from route arguments and not be an object
  // from this list.
  return (
    <div className={styles.platforms} role="radiogroup" aria-label="游戏平台">
      {platforms.map((platform) => (
        // biome-ignore lint/a11y/useSemanticElements: a radio of the engine's cannot look like this.
        <button
          key={platform.platform_code}
          type="button"
          role="radio"
          aria-checked={platform.platform_code === selected.platform_code}
          onClick={() => wallets.select(platform)}
        >
          <Words>{platform.name}</Words>
        </button>
      ))}
    </div>
  );
}

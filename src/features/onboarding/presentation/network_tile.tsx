import type { CoinType } from '#/core/coins/coin_type';
import { ScaleDown } from '#/design_system/layout/scale_down';
import { coinAccent } from '#/design_system/theme/coin_accent';
import { CoinMark } from '#/features/wallets/presentation/coin_mark';
import styles from './network_tile.module.css';

interface NetworkTileProps {
  readonly coin: CoinType;
  readonly onTap: () => void;
}

/** One chain to begin with. It fills its parent; where that is low, the logo stands beside the name. */
export function NetworkTile({ coin, onTap }: NetworkTileProps) {
  return (
    <button
      type="button"
      className={styles.tile}
      style={coinAccent(coin)}
      data-key={`chain_row_${coin.name}`}
      data-ripple
      onClick={onTap}
    >
      <span className={styles.middle}>
        <ScaleDown>
          <span className={styles.content}>
            <CoinMark coin={coin} />
            <span className={styles.name}>{coin.displayName}</span>
          </span>
        </ScaleDown>
      </span>
    </button>
  );
}

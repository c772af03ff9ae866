import type { CoinType } from '#/core/coins/coin_type';
import { coinLogo } from '#/design_system/theme/coin_pictures';
import { tint } from '#/design_system/theme/tint';
import styles from './coin_tile.module.css';

interface CoinTileProps {
  /** Null: this version of the app doesn't know it. */
  readonly coin: CoinType | null;
  /** As the backup spells it. */
  readonly coinName: string;
}

const fill = { '--fill': tint(0x5c1e4a8c) };

export function CoinTile({ coin, coinName }: CoinTileProps) {
  return (
    <span className={styles.tile} style={fill} aria-hidden>
      {coin ? (
        <img src={coinLogo(coin)} width={26} height={26} alt="" />
      ) : (
        coinName.charAt(0).toUpperCase() || '?'
      )}
    </span>
  );
}

import type { CoinType } from '#/core/coins/coin_type';
import { coinAccent } from '#/design_system/theme/coin_accent';
import { coinLogo } from '#/design_system/theme/coin_pictures';
import styles from './coin_mark.module.css';

/** The coin's round logo in its own light. `--coin-mark-size` says how large it is. */
export function CoinMark({ coin }: { coin: CoinType }) {
  return <img className={styles.mark} style={coinAccent(coin)} src={coinLogo(coin)} alt="" />;
}

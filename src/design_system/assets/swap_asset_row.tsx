import type { Asset } from '#/core/assets/asset';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { AssetLogo } from './asset_logo';
import styles from './swap_asset_row.module.css';

interface SwapAssetRowProps {
  /** What the swap services call it, such as "USDT:ETH". */
  readonly assetKey: string;
  /** The wallet's own asset in its place: its logo, names and decimals. */
  readonly asset: Asset;
  readonly network: string;
  readonly selected: boolean;
  /** What the wallet holds of it, in atomic units. */
  readonly balance?: bigint;
  readonly onTap: () => void;
}

/** One asset in the list from which the user chooses what to swap. */
export function SwapAssetRow({ assetKey, asset, network, selected, balance = 0n, onTap }: SwapAssetRowProps) {
  return (
    <button
      type="button"
      className={styles.row}
      aria-pressed={selected}
      data-ripple
      data-key={`swap_asset_${assetKey}`}
      onClick={onTap}
    >
      <AssetLogo asset={asset} size={34} />
      <span className={styles.texts}>
        <span className={styles.names}>
          <span className={styles.ticker} dir="auto">
            {asset.ticker}
          </span>
          <span className={styles.name} dir="auto">
            {asset.name}
          </span>
        </span>
        <span className={styles.end}>
          {balance > 0n && (
            <span className={styles.balance}>{AmountFormatter.format(balance, asset, { group: true })}</span>
          )}
          <span className={styles.network}>{network}</span>
        </span>
      </span>
    </button>
  );
}

import type { ReactNode } from 'react';
import type { Asset } from '#/core/assets/asset';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { AssetOption } from './asset_option';
import styles from './swap_asset_row.module.css';

interface SwapAssetRowProps {
  /** What the swap services call it, such as "USDT:ETH". */
  readonly assetKey: string;
  /** The wallet's own asset in its place: its logo, names and decimals. */
  readonly asset: Asset;
  /** Takes the place of the asset's own, 34 wide. */
  readonly logo?: ReactNode;
  readonly network: string;
  readonly selected: boolean;
  /** What the wallet holds of it, in atomic units. */
  readonly balance?: bigint;
  readonly onTap: () => void;
}

/** One asset in the list from which the user chooses what to swap. */
export function SwapAssetRow({
  assetKey,
  asset,
  logo,
  network,
  selected,
  balance = 0n,
  onTap,
}: SwapAssetRowProps) {
  return (
    <AssetOption
      asset={asset}
      logo={logo}
      logoSize={34}
      isSelected={selected}
      viewKey={`swap_asset_${assetKey}`}
      onTap={onTap}
    >
      {balance > 0n && (
        <span className={styles.balance}>{AmountFormatter.format(balance, asset, { group: true })}</span>
      )}
      <span className={styles.network}>{network}</span>
    </AssetOption>
  );
}

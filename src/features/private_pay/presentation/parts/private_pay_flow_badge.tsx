/*
 * Draws the picture of a payment under way: the tdUSD logo, a line into a shield, a line out of
 * it, and the logo of the payee's asset. Only that last logo depends on the caller. The two lines
 * differ just in their data-way mark, which is what the styles have to tell them apart.
 */
import { VerifiedAssets } from '#/core/assets/verified_assets';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { AssetLogo } from '#/design_system/assets/asset_logo';
import { SwapAssetLogo } from '#/design_system/assets/swap_asset_logo';
import { LockIcon } from '#/design_system/icons/icons';
import styles from './private_pay_flow_badge.module.css';

/**
 * Shared by both logos, so that the two ends of the picture match.
 */
const logoSize = 46;

/** While a payment is on its way: a light runs from tdUSD into the shield, and from there on to what the payee gets. */
export function PrivatePayFlowBadge({ asset }: { asset: SwapAsset }) {
  // Hidden from screen readers, as it is pure decoration; whoever shows it has to say in text what
  // is happening.
  return (
    <div className={styles.badge} aria-hidden="true" data-key="private_pay_paying_badge">
      <AssetLogo asset={VerifiedAssets.tdUsd} size={logoSize} />
      <span className={styles.line} data-way="in" />
      <PrivatePayShield />
      <span className={styles.line} data-way="out" />
      <SwapAssetLogo asset={asset} size={logoSize} />
    </div>
  );
}

function PrivatePayShield() {
  // The shape finds its gradient by id, so the id and the url in the fill have to change together.
  // The second path is only the edge, drawn by its class.
  return (
    <span className={styles.shield}>
      <svg width={50} height={58} viewBox="0 0 50 58" aria-hidden="true">
        <defs>
          <linearGradient id="private-pay-shield" x2="1" y2="1">
            <stop stopColor="var(--accent-primary-light)" />
            <stop offset="1" stopColor="var(--accent-primary-dark)" />
          </linearGradient>
        </defs>
        <path
          d="M25 2c6 5 13 7 21 7.5V27c0 14-8 23-21 29C12 50 4 41 4 27V9.500C12 9 19 7 25 2z"
          fill="url(#private-pay-shield)"
        />
        <path d="M5 21V10.400C13 10 19.500 8 25 3.300 30.500 8 37 10 45 10.400V21" className={styles.edge} />
      </svg>
      <LockIcon size={20} strokeWidth={2.4} className={styles.lock} />
    </span>
  );
}

/*
 * Shows the two sides of a swap with an arrow from what is paid to what is received. Each side has
 * its logo, figure, ticker and, where known, its value in dollars. One function formats the
 * figures for the screen, for the shared size and for the spoken label, so the three agree. To
 * assistive technology the pair is a single image with one sentence.
 */
import { AmountFormatter } from '#/core/money/amount_formatter';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { SwapAssetLogo } from '#/design_system/assets/swap_asset_logo';
import { ScaleDown } from '#/design_system/layout/scale_down';
import { sendApproxUsd } from '#/design_system/payment/send_approx_usd';
import { SwapReviewMessages } from '#/l10n/swap_review_messages';
import styles from './swap_pair.module.css';

export interface SwapPairSide {
  readonly asset: SwapAsset;
  /**
   * In the asset's smallest unit; figureOf turns it into a decimal figure.
   */
  readonly amount: bigint;
  /** In dollars. */
  readonly value: number | null;
  /** Others have the same ticker on another network. */
  readonly namesNetwork: boolean;
}

interface SwapPairProps {
  readonly paid: SwapPairSide;
  readonly received: SwapPairSide;
}

/** What becomes what. Both figures have the same size, so that neither looks like more. */
export function SwapPair({ paid, received }: SwapPairProps) {
  // Both sides get the length of the longer figure, for the styles to size them by: figures of 9
  // and 4 characters give 9 for both. It counts the formatted text, grouping included, but not the
  // ticker.
  const longest = Math.max(...[paid, received].map((side) => figureOf(side).length));
  // With the role of an image, what is inside isn't read out piece by piece, so the label has to
  // carry what should be heard: the amounts, tickers and networks. The dollar values are not part
  // of it.
  return (
    <div
      className={styles.pair}
      style={{ '--length': longest }}
      role="img"
      aria-label={SwapReviewMessages.xSwapReviewPairSemantics(spoken(paid), spoken(received))}
    >
      <Side {...paid} viewKey="swap_review_pay" />
      <svg className={styles.arrow} viewBox="0 0 64 16" aria-hidden="true" data-key="swap_review_direction">
        <defs>
          <linearGradient id="swap-arrow" x2="1">
            <stop stopColor="currentColor" stopOpacity="0.08" />
            <stop offset="1" stopColor="currentColor" />
          </linearGradient>
        </defs>
        <rect y="7" width="61" height="2" rx="1" fill="url(#swap-arrow)" />
        <path
          d="M56 2l6 6-6 6"
          fill="none"
          stroke="currentColor"
          strokeWidth="2"
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </svg>
      <Side {...received} viewKey="swap_review_receive" />
    </div>
  );
}

/**
 * The key is split off, so that the rest is a plain SwapPairSide that figureOf can take. Only a
 * null value hides the dollars; 0 is shown.
 */
function Side({ viewKey, ...side }: SwapPairSide & { readonly viewKey: string }) {
  const { asset, namesNetwork, value } = side;
  return (
    <div className={styles.side} data-key={viewKey}>
      <SwapAssetLogo asset={asset} size={56} />
      <span className={styles.amount}>
        <ScaleDown>
          <bdi dir="ltr">{figureOf(side)}</bdi>
        </ScaleDown>
      </span>
      <bdi className={styles.ticker}>{asset.displayTicker}</bdi>
      {namesNetwork && <bdi className={styles.note}>{asset.networkLabel}</bdi>}
      {value !== null && (
        <span className={styles.note}>
          <ScaleDown>
            <bdi dir="ltr">{sendApproxUsd(value)}</bdi>
          </ScaleDown>
        </span>
      )}
    </div>
  );
}

/**
 * A change of format here also moves the shared length and the spoken text, as both are made from
 * this figure.
 */
function figureOf({ amount, asset }: SwapPairSide): string {
  return AmountFormatter.format(amount, swapFormattingAsset(asset), { group: true });
}

/**
 * The network follows in brackets under the same condition as on the screen: a figure of 2 with
 * the ticker ETH and the label Base gives "2 ETH (Base)", or "2 ETH" without namesNetwork.
 */
function spoken(side: SwapPairSide): string {
  const { displayTicker, networkLabel } = side.asset;
  const amount = `${figureOf(side)} ${displayTicker}`;
  return side.namesNetwork ? `${amount} (${networkLabel})` : amount;
}

/*
 * Shows an amount that is handed in rather than typed, in one of three ways: a shimmer bar while
 * nothing is there yet, the formatted amount, or a zero that is marked as empty. The finished
 * figure then goes into a plain block, or into a button when `onType` is given.
 */
import { AmountFormatter } from '#/core/money/amount_formatter';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { SwapShimmerBar } from '../parts/swap_shimmer_bar';
import { LegFigure } from './leg_figure';
import styles from './typed_figure.module.css';

interface QuotedFigureProps {
  readonly amount: bigint | null;
  readonly asset: SwapAsset;
  readonly isLoading: boolean;
  /** The amount will still follow the market. */
  readonly isApproximate?: boolean;
  readonly isTooMuch?: boolean;
  readonly viewKey: string;
  /** Lets the user type this side. Left out: it can't be typed. */
  readonly onType?: () => void;
  readonly typeKey: string;
}

/** The side of a swap that follows from the other one. */
export function QuotedFigure({
  amount,
  asset,
  isLoading,
  isApproximate = false,
  isTooMuch = false,
  viewKey,
  onType,
  typeKey,
}: QuotedFigureProps) {
  // Only null counts as missing, so 0n is shown as an amount. One that is already there stays in
  // sight during a reload and is merely marked as old.
  const isWaiting = amount === null && isLoading;
  const figure = isWaiting ? (
    <SwapShimmerBar width={120} height={28} radius={8} />
  ) : (
    <LegFigure
      text={AmountFormatter.format(amount ?? 0n, swapFormattingAsset(asset), { group: true })}
      prefix={isApproximate && amount !== null ? '≈ ' : ''}
      isEmpty={amount === null}
      isTooMuch={isTooMuch}
      isOld={isLoading}
    />
  );
  // Both branches keep `viewKey` on the live region, while `typeKey` is used by the button alone.
  if (!onType) {
    return (
      <div className={styles.typed} aria-live="polite" aria-atomic data-key={viewKey}>
        {figure}
      </div>
    );
  }
  return (
    <button
      type="button"
      className={styles.typed}
      title={SwapFormMessages.typeThisAmount}
      data-key={typeKey}
      onClick={onType}
    >
      <span className={styles.inButton} aria-live="polite" aria-atomic data-key={viewKey}>
        {figure}
      </span>
    </button>
  );
}

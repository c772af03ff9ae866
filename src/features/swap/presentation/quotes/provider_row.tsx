/*
 * Draws one provider's quote as a row that can be tapped: its chip and name, the terms, and the
 * figure to compare it by. The list has already picked the amount, its asset and the dollar value,
 * so the row only formats them. The terms are built from the quote itself and joined into one
 * line.
 */
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { AmountText } from '#/design_system/figures/amount_text';
import { sendApproxUsd } from '#/design_system/payment/send_approx_usd';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import type { ProviderQuote } from '../../domain/quotes/provider_quote';
import { SwapSurface } from '../parts/swap_surface';
import { bridgeFeeShareText } from '../rate/swap_rate_texts';
import { ProviderChip } from './provider_chip';
import styles from './provider_row.module.css';

interface ProviderRowProps {
  readonly quote: ProviderQuote;
  /** By which the providers differ: what arrives, or what has to be paid for it. */
  readonly amount: bigint | null;
  readonly asset: SwapAsset;
  /** In dollars. */
  readonly value: number | null;
  /**
   * Set by the list from the row's position; the row compares no rates itself.
   */
  readonly isBest: boolean;
  readonly isSelected: boolean;
  readonly onTap: () => void;
}

/**
 * A null amount drops the whole line of figures, the badge and dollars included, while a null
 * value drops only the dollars. A value of 0 is still shown.
 */
export function ProviderRow({ quote, amount, asset, value, isBest, isSelected, onTap }: ProviderRowProps) {
  return (
    <SwapSurface
      variant="row"
      padding="12px 14px"
      highlighted={isSelected}
      viewKey={`swap_quote_${quote.provider}`}
      onTap={onTap}
    >
      <span className={styles.row}>
        <ProviderChip provider={quote.provider} />
        <span className={styles.texts}>
          <span className={styles.names}>
            <bdi className={styles.name}>{quote.name}</bdi>
            <span className={styles.terms}>{termsOf(quote)}</span>
          </span>
          {amount !== null && (
            <span className={styles.figures}>
              {isBest && <span className={styles.badge}>{SwapFormMessages.bestRate}</span>}
              <AmountText
                amount={amount}
                asset={swapFormattingAsset(asset)}
                suffix={` ${asset.displayTicker}`}
                autoShrink
                className={styles.amount}
              />
              {value !== null && <bdi className={styles.terms}>{sendApproxUsd(value)}</bdi>}
            </span>
          )}
        </span>
      </span>
    </SwapSurface>
  );
}

/**
 * Puts the kind of rate first, then the arrival time and the bridge fee where they are known, with
 * a dot between them. A part that is missing leaves no stray dot.
 */
function termsOf({ bridgeFeeShare, etaMinutes, isFloating }: ProviderQuote): string {
  // Null for a share that is unknown or below 1%: 0.0099 adds nothing to the line, 0.015 adds a
  // part with "1.5%".
  const fee = bridgeFeeShareText(bridgeFeeShare);
  return [
    isFloating ? SwapFormMessages.floatingRate : SwapFormMessages.fixedRate,
    ...(etaMinutes === null ? [] : [SwapFormMessages.xSwapSummaryArrivalValue(etaMinutes)]),
    ...(fee === null ? [] : [SwapFormMessages.xSwapRowBridgeFee(fee)]),
  ].join(' · ');
}

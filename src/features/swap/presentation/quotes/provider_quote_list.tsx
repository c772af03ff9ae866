/*
 * Lists the usable quotes, one row each, under a header that can also hold the control for the
 * kind of rate. What is shown comes from the state, and taps leave through the callbacks; nothing
 * is kept here. While a fetch runs without a usable quote, three skeleton rows stand in. Rows that
 * are there already stay during a fetch, and the title says they are being updated.
 */
import { guardTaps } from '#/design_system/controls/guard_taps';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { SwapSectionHeader } from '../parts/swap_section_header';
import { SwapShimmerBar } from '../parts/swap_shimmer_bar';
import { SwapSurface } from '../parts/swap_surface';
import { SwapRateTypeControl } from '../rate/swap_rate_type_control';
import type { SwapRateType } from '../unified_swap_fields';
import type { UnifiedSwapState } from '../unified_swap_state';
import styles from './provider_quote_list.module.css';
import { ProviderRow } from './provider_row';

export interface ProviderQuoteListProps {
  readonly state: UnifiedSwapState;
  readonly onSelected: (providerId: string) => void;
  readonly onRateTypeChanged: (rateType: SwapRateType) => void;
  readonly onRateInfo: () => void;
}

/** Who would make the swap, and what each one gives. Those who refuse are not listed. */
export function ProviderQuoteList({
  state,
  onSelected,
  onRateTypeChanged,
  onRateInfo,
}: ProviderQuoteListProps) {
  const { amountSide, from, quoteError, quotes, quoting, rateType, selectedQuote, showsRateToggle, to } =
    state;
  // The filter keeps the order, and the row at index 0 gets the badge, so the best quote has to
  // come first in the state. A refused quote ahead of it doesn't use up the badge.
  const usable = quotes.filter(({ isUsable }) => isUsable);
  const isEmpty = usable.length === 0;
  // With no rows and no fetch, the header stays only if there is both an error and a rate toggle,
  // so that the user can still switch to the other kind of rate.
  if (isEmpty && !quoting && (quoteError === null || !showsRateToggle)) {
    return null;
  }
  const paysFor = amountSide === 'receive';
  return (
    // The rows change places with each answer.
    <div ref={guardTaps} className={styles.list}>
      <SwapSectionHeader
        title={quoting && !isEmpty ? SwapFormMessages.providersUpdating : SwapFormMessages.providers}
        trailing={
          showsRateToggle && (
            <SwapRateTypeControl rateType={rateType} onChanged={onRateTypeChanged} onInfo={onRateInfo} />
          )
        }
      />
      {isEmpty && quoting && [0, 1, 2].map((row) => <SkeletonRow key={row} />)}
      {usable.map((quote, index) => {
        // When the amount is fixed on the receiving side, providers differ in what has to be paid,
        // so the row shows amountFrom in the asset given. Otherwise it shows amountTo in the asset
        // received.
        const [amount, asset] = paysFor ? [quote.amountFrom, from] : [quote.amountTo, to];
        // Selection goes by identity: selectedQuote has to be the same object as the one in
        // quotes, as an equal copy would highlight no row.
        return (
          <ProviderRow
            key={quote.provider}
            quote={quote}
            amount={amount}
            asset={asset}
            value={state.usdValueOf(amount, asset)}
            isBest={index === 0}
            isSelected={quote === selectedQuote}
            onTap={() => onSelected(quote.provider)}
          />
        );
      })}
    </div>
  );
}

/** Has the shape of a provider's row. */
function SkeletonRow() {
  return (
    <SwapSurface variant="row" padding="12px 14px" highlighted={false}>
      <div className={styles.skeleton}>
        <SwapShimmerBar width={32} height={32} radius={16} />
        <div className={styles.bars}>
          <SwapShimmerBar width={110} height={14} radius={7} />
          <SwapShimmerBar width={70} height={10} radius={5} />
        </div>
        <SwapShimmerBar width={64} height={14} radius={7} />
      </div>
    </SwapSurface>
  );
}

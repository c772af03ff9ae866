/*
 * Stacks the provider list, the error of the last quotes and a note on the kind of rate. All three
 * read the same state, and the props go on to the list unchanged.
 */
import { InfoIcon } from '#/design_system/icons/icons';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { SwapFailureNote } from '../failures/swap_failure_note';
import { ProviderQuoteList, type ProviderQuoteListProps } from './provider_quote_list';
import styles from './swap_quotes.module.css';

/** All that is offered for the amount, and what the kind of rate means. */
export function SwapQuotes(list: ProviderQuoteListProps) {
  const { isFloatingRate, quoteError, selectedQuote, showsRateToggle } = list.state;
  // The selected quote has the last word, even when its isFloating is false, since ?? falls back
  // only on null or undefined. The state's own flag counts while no quote is selected.
  const isFloating = selectedQuote?.isFloating ?? isFloatingRate;
  return (
    <div className={styles.quotes} data-key="swap_quotes_sheet">
      <ProviderQuoteList {...list} />
      {quoteError !== null && <SwapFailureNote text={quoteError} />}
      {showsRateToggle && (
        <p className={styles.note}>
          <InfoIcon size={14} />
          <span>{isFloating ? SwapFormMessages.finalAmountFollowsMarket : SwapFormMessages.exactAmount}</span>
        </p>
      )}
    </div>
  );
}

/*
 * Draws the receiving side of a swap from the state it is given, and keeps none of its own.
 * `amountSide` picks the figure: the keypad's text if this side is typed, otherwise the amount of
 * the selected quote. Below it come the provider and the value in dollars, then the message that
 * `messageOf` chooses. Taps and pastes leave through `actions`.
 */
import { nativeAsset } from '#/core/assets/native_asset';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { CoinProtocol } from '#/core/money/coin_protocol';
import { ErrorCircleIcon } from '#/design_system/icons/icons';
import { sendApproxUsd } from '#/design_system/payment/send_approx_usd';
import { SwapFailureMessages } from '#/l10n/swap_failure_messages';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { SwapAssetPill } from '../parts/swap_asset_pill';
import type { UnifiedSwapState } from '../unified_swap_state';
import { ProviderLine } from './provider_line';
import { QuotedFigure } from './quoted_figure';
import styles from './swap_leg.module.css';
import type { SwapLegsActions } from './swap_legs_actions';
import { TypedFigure } from './typed_figure';

interface ReceiveLegProps {
  readonly state: UnifiedSwapState;
  readonly typed: string;
  /** Others have the asset's ticker. */
  readonly showNetwork: boolean;
  readonly actions: SwapLegsActions;
}

/** What arrives: the asset, the amount, by whom, or why nobody offers it. */
export function ReceiveLeg({ state, typed, showNetwork, actions }: ReceiveLegProps) {
  // The provider line is told the number of usable quotes, not of all: with five quotes of which
  // two are unusable it gets 3.
  const { amountSide, canTypeReceive, quotes, quoting, selectedQuote, to, toUsdValue } = state;
  // The second row is dropped only if there is a message and no quote. With a quote, both the row
  // and the message are shown.
  const message = messageOf(state);
  return (
    // biome-ignore lint/a11y/useSemanticElements: A fieldset lays its content out in a way of its own.
    <div className={styles.leg} role="group" aria-label={SwapFormMessages.to}>
      <div className={styles.top}>
        <SwapAssetPill
          asset={to}
          showNetwork={showNetwork}
          viewKey="swap_pick_to"
          onTap={() => actions.pickAsset(false)}
        />
        {amountSide === 'receive' ? (
          <TypedFigure
            typed={typed}
            label={SwapFormMessages.amountToReceive}
            ticker={to.displayTicker}
            isTooMuch={false}
            viewKey="swap_receive_amount_figure"
            onPaste={actions.pasteAmount}
          />
        ) : (
          <QuotedFigure
            amount={selectedQuote?.amountTo ?? null}
            asset={to}
            isLoading={quoting}
            isApproximate={selectedQuote?.isFloating}
            viewKey="swap_receive_figure"
            typeKey="swap_type_receive"
            onType={canTypeReceive ? () => actions.changeSide('receive') : undefined}
          />
        )}
      </div>
      {(selectedQuote || message === null) && (
        <div className={styles.second}>
          {selectedQuote && (
            <ProviderLine
              quote={selectedQuote}
              count={quotes.filter(({ isUsable }) => isUsable).length}
              onTap={actions.showQuotes}
            />
          )}
          {toUsdValue !== null && (
            <bdi dir="ltr" className={styles.value}>
              {sendApproxUsd(toUsdValue)}
            </bdi>
          )}
        </div>
      )}
      {message !== null && (
        <p className={styles.error} role="alert" data-key="swap_quote_error">
          <ErrorCircleIcon size={16} />
          <span dir="auto">{message}</span>
        </p>
      )}
    </div>
  );
}

/**
 * Picks one message at most, by rank: the missing fee money first, then `quoteError`, unless a
 * limit silences it. Null means that no error is drawn.
 */
function messageOf(state: UnifiedSwapState): string | null {
  const { coin, lacksNativeForFee, quoteError, selectedQuote } = state;
  // Ticker and format are both taken from this asset, so that the number and its unit belong
  // together.
  const native = nativeAsset(coin);
  if (lacksNativeForFee) {
    return SwapFailureMessages.notEnoughForFee(
      native.ticker,
      AmountFormatter.format(CoinProtocol.maxFeeReserveAtomic(coin), native),
    );
  }
  // The limit stands beside what is paid.
  const isLimitTold = !selectedQuote && (state.amountBelowMin || state.amountAboveMax);
  // A selected quote switches the silencing off: with `amountBelowMin` set and no quote the result
  // is null, but with a quote `quoteError` comes through.
  return isLimitTold ? null : quoteError;
}

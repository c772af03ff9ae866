/*
 * Draws the paying side of the swap form: asset, amount, balance, locked funds and a hint about
 * limits. It is controlled from outside: figures come from the state and the typed text, and
 * whatever the user does goes out through the actions. The side that the user types on decides
 * whether the amount is the raw typed text or a quoted figure. Asset amounts are bigints in atomic
 * units until they are formatted for display.
 */
import { AmountFormatter } from '#/core/money/amount_formatter';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { LockedLine } from '#/design_system/payment/locked_line';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { SwapAssetPill } from '../parts/swap_asset_pill';
import type { UnifiedSwapState } from '../unified_swap_state';
import { BalanceLine } from './balance_line';
import { QuotedFigure } from './quoted_figure';
import styles from './swap_leg.module.css';
import type { SwapLegsActions } from './swap_legs_actions';
import { TypedFigure } from './typed_figure';
import { UnitSwitch } from './unit_switch';

interface PayLegProps {
  readonly state: UnifiedSwapState;
  /**
   * Kept as text, so that an unfinished entry such as "1." can be shown as it was typed.
   */
  readonly typed: string;
  /** Others have the asset's ticker. */
  readonly showNetwork: boolean;
  readonly actions: SwapLegsActions;
}

/** What is paid: the asset, the amount, its value and what there is. */
export function PayLeg({ state, typed, showNetwork, actions }: PayLegProps) {
  // With amountSide 'send', the typed text is shown, with a "$" if it counts in fiat. Otherwise
  // the amount follows from the other side: the quoted figure stands here, and tapping to type
  // moves the input to this side.
  const { amountAtomic, amountSide, from, insufficientBalance, quoting } = state;
  const hint = hintFor(state);
  return (
    // biome-ignore lint/a11y/useSemanticElements: A fieldset lays its content out in a way of its own.
    <div className={styles.leg} role="group" aria-label={SwapFormMessages.from}>
      <div className={styles.top}>
        <SwapAssetPill
          asset={from}
          showNetwork={showNetwork}
          viewKey="swap_pick_from"
          onTap={() => actions.pickAsset(true)}
        />
        {amountSide === 'send' ? (
          <TypedFigure
            typed={typed}
            label={SwapFormMessages.amountToSwap}
            ticker={from.displayTicker}
            symbol={state.amountDenomination === 'fiat' ? '$' : undefined}
            isTooMuch={insufficientBalance}
            viewKey="swap_amount_figure"
            onPaste={actions.pasteAmount}
          />
        ) : (
          <QuotedFigure
            amount={amountAtomic}
            asset={from}
            isLoading={quoting}
            isTooMuch={insufficientBalance}
            viewKey="swap_pay_figure"
            typeKey="swap_type_pay"
            onType={() => actions.changeSide('send')}
          />
        )}
      </div>
      <div className={styles.second}>
        <BalanceLine state={state} onMax={actions.max} />
        {state.canDenominateInFiat && <UnitSwitch state={state} onChanged={actions.changeDenomination} />}
      </div>
      <Locked state={state} />
      {hint && (
        <p className={styles.hint} data-key="swap_range_hint">
          {hint}
        </p>
      )}
    </div>
  );
}

/** Without it, the change of the last payment would seem to be gone. */
function Locked({
  state: { direction, from, isSyncSettled, totalBalances, unlockedBalances },
}: Pick<PayLegProps, 'state'>) {
  const asset = swapFormattingAsset(from);
  // No entry for the asset counts as zero. A missing unlocked balance falls back to the total, so
  // nothing is reported as locked by mistake: a total of 5n gives 5n unlocked, while an entry of
  // 3n leaves 2n locked.
  const total = totalBalances.get(asset.id) ?? 0n;
  // Nothing is drawn when paying from outside, or before the sync has settled and the balances can
  // be relied on.
  return (
    direction !== 'onboard' &&
    isSyncSettled && (
      <LockedLine asset={asset} total={total} unlocked={unlockedBalances.get(asset.id) ?? total} />
    )
  );
}

/** Why the amount can't be paid, where that isn't plain to see. */
function hintFor(state: UnifiedSwapState): string | null {
  // Covers the limits only. Too small a balance gets no text here; it reaches the figures as
  // isTooMuch and marks the balance line.
  const { from, payLimits } = state;
  const asset = swapFormattingAsset(from);
  const textOf = (limit: bigint) => AmountFormatter.format(limit, asset, { group: true });
  // The minimum is looked at first and wins if both flags should be set. With neither, null leaves
  // the hint's paragraph out.
  if (state.amountBelowMin) {
    return SwapFormMessages.xSwapMinHint(textOf(payLimits.min), from.displayTicker);
  }
  return state.amountAboveMax
    ? SwapFormMessages.xSwapMaxHint(textOf(payLimits.max), from.displayTicker)
    : null;
}

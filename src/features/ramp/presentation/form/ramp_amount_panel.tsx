/*
 * Draws the card around the amount of a purchase or sale, choosing its parts by state.flow. Buying
 * shows fiat, with the allowed limits below; selling shows the asset's own units, with the balance
 * and a button for the maximum. The card keeps no state: amounts and issues come in through
 * RampState, and taps leave through the callbacks. Both the limits and the hint get their wording
 * of an amount from limitText, so they agree on currency and unit.
 */
import { AmountFormatter } from '#/core/money/amount_formatter';
import { InfoIcon } from '#/design_system/icons/icons';
import { ScaleDown } from '#/design_system/layout/scale_down';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import { TypedFigure } from '#/features/swap/presentation/legs/typed_figure';
import { RampMessages } from '#/l10n/ramp_messages';
import type { Decimal } from '../../domain/decimal';
import type { RampState } from '../state/ramp_state';
import { rampCrypto, rampFiat, rampFiatSymbol } from '../texts/ramp_money';
import styles from './ramp_amount_panel.module.css';
import { RampAssetPill } from './ramp_asset_pill';

interface RampAmountPanelProps {
  readonly state: RampState;
  /** Left out: there is nothing to choose from. */
  readonly onPickAsset?: () => void;
  readonly onMax: () => void;
  readonly onPaste: () => void;
}

/** What is bought or sold, how much of it, and what MoonPay and the balance allow. */
export function RampAmountPanel({ state, onPickAsset, onMax, onPaste }: RampAmountPanelProps) {
  const { amountIssue, amountText, flow, selected } = state;
  // Before an asset is selected the ticker is empty, and the pill and the note are left out.
  const ticker = selected?.ticker ?? '';
  const hint = hintFor(state);
  return (
    <AccentSurface variant="card" padding="12px 14px">
      <div className={styles.top}>
        {selected && <RampAssetPill asset={selected} onTap={onPickAsset} />}
        <TypedFigure
          typed={amountText}
          label={RampMessages.amount}
          ticker={ticker}
          symbol={flow === 'buy' ? rampFiatSymbol(fiatOf(state)) : undefined}
          isTooMuch={amountIssue === 'overBalance'}
          viewKey="ramp_amount_figure"
          onPaste={onPaste}
        />
      </div>
      <div className={styles.second}>
        {flow === 'buy' ? <BuyLimits state={state} /> : <SellBalance state={state} onMax={onMax} />}
      </div>
      <p className={styles.hint}>{hint && <span data-key="ramp_range_hint">{hint}</span>}</p>
      {selected && (
        <p className={styles.note}>
          <InfoIcon size={14} />
          <span>
            {flow === 'buy' ? RampMessages.xRampBuyNote(ticker) : RampMessages.xRampSellNote(ticker)}
          </span>
        </p>
      )}
    </AccentSurface>
  );
}

function BuyLimits({ state }: { state: RampState }) {
  // Both limits have to be known; with one of them null the line stays empty.
  const { maxAmount, minAmount } = state;
  return (
    minAmount &&
    maxAmount && (
      <span className={styles.limits}>
        <ScaleDown>
          <bdi dir="ltr">
            {RampMessages.xRampBuyLimits(limitText(minAmount, state), limitText(maxAmount, state))}
          </bdi>
        </ScaleDown>
      </span>
    )
  );
}

function SellBalance({ state, onMax }: { state: RampState; onMax: () => void }) {
  // The balance is marked for 'overBalance' alone. That issue has no hint of its own in hintFor,
  // so this mark and the figure's isTooMuch are what show it in the card.
  const { amountIssue, balanceAtomic, selected } = state;
  return (
    selected && (
      <div className={styles.line}>
        <span className={styles.balance} data-too-little={amountIssue === 'overBalance'}>
          <ScaleDown>
            <bdi dir="ltr">
              {RampMessages.balance(AmountFormatter.format(balanceAtomic, selected, { group: true }))}
            </bdi>
          </ScaleDown>
        </span>
        <button type="button" className={styles.max} data-key="ramp_max" onClick={onMax}>
          {RampMessages.max}
        </button>
      </div>
    )
  );
}

/** The limit that the amount breaks. */
function hintFor(state: RampState): string | null {
  // An issue whose limit is null gives no hint, since there would be no number to name.
  const { amountIssue, maxAmount, minAmount } = state;
  if (amountIssue === 'belowMin' && minAmount) {
    return RampMessages.xRampBelowMin(limitText(minAmount, state));
  }
  return amountIssue === 'aboveMax' && maxAmount
    ? RampMessages.xRampAboveMax(limitText(maxAmount, state))
    : null;
}

function limitText(limit: Decimal, state: RampState): string {
  // Limits count in what the user types: with flow 'buy' and fiat 'chf' a limit goes through
  // rampFiat as francs, with 'sell' it goes through rampCrypto with the selected ticker.
  return state.flow === 'buy'
    ? rampFiat(limit, fiatOf(state))
    : rampCrypto(limit, state.selected?.ticker ?? '');
}

function fiatOf({ config }: RampState): string {
  // Stands in while config is null, so that the symbol and the limits can be formatted without it.
  return config?.fiat ?? 'usd';
}

import { nativeAsset } from '#/core/assets/native_asset';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { FiatFormatter } from '#/core/money/fiat_formatter';
import { atomicToUsd } from '#/core/money/usd_exchange';
import { glideChildren } from '#/design_system/layout/glide_children';
import { LockedLine } from '#/design_system/payment/locked_line';
import { sendApproxUsd } from '#/design_system/payment/send_approx_usd';
import { IncomingPaymentMessages } from '#/l10n/incoming_payment_messages';
import { SendMessages } from '#/l10n/send_messages';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import { SendDenominationChanged, SendMaxRequested } from '../../send_event';
import type { SendScreenProps } from '../../send_screen_props';
import type { SendState } from '../../send_state';
import { AmountFigure } from './amount_figure';
import { DenominationToggle } from './denomination_toggle';
import styles from './send_amount_stage.module.css';
import { SendNotice } from './send_notice';

interface SendAmountStageProps extends Pick<SendScreenProps, 'state' | 'add'> {
  readonly onPaste: () => void;
}

/** How much: the amount as it is typed, its value, what there is, and what stands in the way. */
export function SendAmountStage({ state, add, onPaste }: SendAmountStageProps) {
  const { amountInput, asset, balances, coin, failure, feeAtomic, lockedShortage, maxSpendableAtomic } =
    state;
  const locked = new Set([lockedShortage, balances.get(asset.id)]);
  const native = nativeAsset(coin);
  const isBusy = state.status === 'validating';
  const isFiat = state.amountDenomination === 'fiat';
  const hasToggle = isFiat || state.canDenominateInFiat;
  return (
    <div className={styles.area}>
      <div ref={glideChildren} className={styles.stage}>
        <AmountFigure
          input={amountInput}
          prefix={isFiat ? '$' : ''}
          ticker={isFiat ? '' : asset.ticker}
          isTooMuch={state.validateAmount() === 'insufficientBalance'}
          onPaste={isBusy ? undefined : onPaste}
        />
        {hasToggle ? (
          <DenominationToggle
            equivalent={equivalentOf(state)}
            label={isFiat ? SwapFormMessages.xSwapSwitchToCoin(asset.ticker) : SendMessages.typeInDollars}
            onTap={
              isBusy
                ? undefined
                : () => add(new SendDenominationChanged({ denomination: isFiat ? 'crypto' : 'fiat' }))
            }
          />
        ) : (
          // The first price must not push the rest away.
          state.fiatTogglePending && <div className={styles.toggleRoom} />
        )}
        <div className={styles.available}>
          <span className={styles.maximum}>{SendMessages.sendAvailable(availableText(state))}</span>
          <button
            type="button"
            className={styles.max}
            disabled={isBusy || maxSpendableAtomic === 0n}
            data-key="send_max"
            data-ripple
            onClick={() => add(new SendMaxRequested())}
          >
            {SendMessages.max}
          </button>
        </div>
        {state.lacksNativeForFee && !lockedShortage && (
          <SendNotice
            title={SendMessages.sendFeeNeedNative(native.ticker)}
            text={SendMessages.sendFeeNote(AmountFormatter.format(feeAtomic, native), native.ticker)}
          />
        )}
        {state.waitsForScan && <SendNotice isAnswer text={SendMessages.waitsForScan} />}
        {failure && <SendNotice isError text={failure.localizedMessage({ usdPrice: state.assetUsdPrice })} />}
        {[...locked].map((balance) => balance && <LockedLine key={balance.asset.id} {...balance} />)}
      </div>
    </div>
  );
}

/** The amount in the unit that it isn't typed in. */
function equivalentOf({ amountDenomination, amountUsdValue, asset, parsedAmount }: SendState): string {
  if (amountDenomination === 'crypto') {
    return sendApproxUsd(amountUsdValue ?? 0);
  }
  const units = atomicToDecimal(parsedAmount ?? 0n, asset.decimals);
  return IncomingPaymentMessages.walletReceivedApprox(`${units} ${asset.ticker}`);
}

/** In dollars the last cent that there isn't whole is left out. */
function availableText({ amountDenomination, asset, assetUsdPrice, maxSpendableAtomic }: SendState): string {
  return amountDenomination === 'fiat' && assetUsdPrice !== null
    ? FiatFormatter.usd(Number(atomicToUsd(maxSpendableAtomic, assetUsdPrice, asset, 'down')))
    : AmountFormatter.format(maxSpendableAtomic, asset, { group: true });
}

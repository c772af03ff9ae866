/*
 * Explains below the amount what blocks the payment, for the blockers that need more than the
 * button's label: a failed price, too little tdUSD and no ZANO for the fee. For the others it
 * draws nothing. The figures come from the state, and the only action is the retry, which is left
 * to the caller.
 */
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { ZanoProtocol } from '#/core/money/coin_protocol';
import { LockedLine } from '#/design_system/payment/locked_line';
import { SendNotice } from '#/features/send/presentation/form/amount/send_notice';
import { PrivatePayMessages } from '#/l10n/private_pay_messages';
import { SendMessages } from '#/l10n/send_messages';
import { PrivatePayQuoteFailure } from '../../domain/private_pay_quote';
import type { PrivatePayState } from '../private_pay_state';
import { privatePayFailureText, privatePayTdusdFigure } from '../private_pay_texts';
import styles from './private_pay_obstacle.module.css';

interface PrivatePayObstacleProps {
  readonly state: PrivatePayState;
  /** Left out: a price is asked for again by itself. */
  readonly onRetry?: () => void;
}

/** Why a payment that is otherwise complete can't be made now, and what can be done about it. */
export function PrivatePayObstacle({ state, onRetry }: PrivatePayObstacleProps) {
  const { blocker, currentQuote, isFeeLocked, quoteFailure, tdusdBalance, zanoLocked } = state;
  // A balance not yet known counts as zero, so that the sum with the locked part below works on
  // bigints.
  const zanoBalance = state.zanoBalance ?? 0n;
  const zano = nativeAsset(CoinType.zano);
  switch (blocker) {
    // The retry needs both a caller that offers it and a failure that isn't a
    // PrivatePayQuoteFailure. A lost connection may work the next time, while an amount below the
    // minimum is refused until it changes.
    case 'quoteFailed':
      return (
        quoteFailure && (
          <SendNotice isError text={privatePayFailureText(quoteFailure)} viewKey="private_pay_quote_failure">
            {onRetry && !(quoteFailure instanceof PrivatePayQuoteFailure) && (
              <button
                type="button"
                className={styles.retry}
                data-key="private_pay_quote_retry"
                data-ripple
                onClick={onRetry}
              >
                {PrivatePayMessages.retry}
              </button>
            )}
          </SendNotice>
        )
      );
    // Both figures are set side by side, cost first and balance second. A missing one is written
    // as zero.
    case 'tdusd':
      return (
        <SendNotice
          isError
          text={PrivatePayMessages.privatePayNeedTdusd(
            privatePayTdusdFigure(currentQuote?.cost ?? 0n),
            privatePayTdusdFigure(tdusdBalance ?? 0n),
          )}
          viewKey="private_pay_need_tdusd"
        />
      );
    case 'zano':
      // With a locked fee the ZANO is there but can't be spent yet, so a line with both parts
      // replaces the advice to get some: 0n unlocked and 49_990_000_000_000n locked show the
      // latter as the total.
      return isFeeLocked ? (
        <LockedLine asset={zano} total={zanoBalance + zanoLocked} unlocked={zanoBalance} />
      ) : (
        <SendNotice
          title={SendMessages.sendFeeNeedNative(zano.ticker)}
          text={SendMessages.sendFeeNote(AmountFormatter.format(ZanoProtocol.feeAtomic, zano), zano.ticker)}
          viewKey="private_pay_need_zano"
        />
      );
    default:
      return null;
  }
}

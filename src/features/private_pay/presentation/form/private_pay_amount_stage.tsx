import { nativeAsset } from '#/core/assets/native_asset';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { CoinType } from '#/core/coins/coin_type';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { ZanoProtocol } from '#/core/money/coin_protocol';
import { AmountFigure } from '#/features/send/presentation/form/amount/amount_figure';
import { LockedLine } from '#/features/send/presentation/form/amount/locked_line';
import { SendNotice } from '#/features/send/presentation/form/amount/send_notice';
import { PrivatePayMessages } from '#/l10n/private_pay_messages';
import { PrivatePayScreenMessages } from '#/l10n/private_pay_screen_messages';
import { SendMessages } from '#/l10n/send_messages';
import { PrivatePayQuoteFailure } from '../../domain/private_pay_quote';
import { PrivatePayQuoteRetried } from '../private_pay_event';
import type { PrivatePayScreenProps } from '../private_pay_screen_props';
import type { PrivatePayState } from '../private_pay_state';
import { privatePayFailureText, privatePayTdusdFigure } from '../private_pay_texts';
import styles from './private_pay_amount_stage.module.css';

interface PrivatePayAmountStageProps extends Pick<PrivatePayScreenProps, 'state' | 'add'> {
  readonly onPaste: () => void;
}

/** What the payee is to get, what there is to spend, and what stands in the way. */
export function PrivatePayAmountStage({ state, add, onPaste }: PrivatePayAmountStageProps) {
  const { amountInput, blocker, payout, tdusdBalance } = state;
  const isTooMuch = blocker === 'tdusd';
  return (
    <div className={styles.area}>
      <div className={styles.stage}>
        <AmountFigure
          input={amountInput}
          prefix=""
          ticker={payout?.asset.displayTicker ?? ''}
          isTooMuch={isTooMuch}
          onPaste={onPaste}
          viewKey="private_pay_amount_figure"
        />
        {tdusdBalance !== null && (
          <p className={styles.available} data-short={isTooMuch} data-key="private_pay_available">
            {isTooMuch
              ? PrivatePayMessages.privatePayOnlyAvailable(privatePayTdusdFigure(tdusdBalance))
              : PrivatePayMessages.privatePayAvailable(privatePayTdusdFigure(tdusdBalance))}
          </p>
        )}
        <Locked state={state} />
        <Obstacle state={state} onRetry={() => add(new PrivatePayQuoteRetried())} />
      </div>
    </div>
  );
}

/** Without it, the change of the last payment would seem to be gone. */
function Locked({ state }: Pick<PrivatePayAmountStageProps, 'state'>) {
  const { blocker, tdusdBalance, tdusdLocked, zanoBalance, zanoLocked } = state;
  const [asset, locked, unlocked] =
    blocker === 'zano'
      ? [nativeAsset(CoinType.zano), zanoLocked, zanoBalance ?? 0n]
      : [VerifiedAssets.tdUsd, tdusdLocked, tdusdBalance ?? 0n];
  return <LockedLine asset={asset} total={locked + unlocked} unlocked={unlocked} />;
}

interface ObstacleProps {
  readonly state: PrivatePayState;
  readonly onRetry: () => void;
}

function Obstacle({ state, onRetry }: ObstacleProps) {
  const { blocker, currentQuote, quoteFailure, tdusdBalance } = state;
  const zano = nativeAsset(CoinType.zano);
  switch (blocker) {
    case 'quoteFailed':
      return (
        quoteFailure && (
          <SendNotice isError text={privatePayFailureText(quoteFailure)} viewKey="private_pay_quote_failure">
            {!(quoteFailure instanceof PrivatePayQuoteFailure) && (
              <button
                type="button"
                className={styles.retry}
                data-key="private_pay_quote_retry"
                data-ripple
                onClick={onRetry}
              >
                {PrivatePayScreenMessages.retry}
              </button>
            )}
          </SendNotice>
        )
      );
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
      return (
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

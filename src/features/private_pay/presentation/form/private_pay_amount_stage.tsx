/*
 * Draws the middle of the form: the amount, the tdUSD there is to spend, the part of it that is
 * locked, and the notice on what blocks the payment. It keeps no state and works everything out
 * from the screen's state. Two actions leave it: a paste through onPaste, and a retry of a failed
 * price as an event through add.
 */
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { LockedLine } from '#/design_system/payment/locked_line';
import { AmountFigure } from '#/features/send/presentation/form/amount/amount_figure';
import { PrivatePayMessages } from '#/l10n/private_pay_messages';
import { PrivatePayObstacle } from '../parts/private_pay_obstacle';
import { PrivatePayQuoteRetried } from '../private_pay_event';
import type { PrivatePayScreenProps } from '../private_pay_screen_props';
import { privatePayTdusdFigure } from '../private_pay_texts';
import styles from './private_pay_amount_stage.module.css';

interface PrivatePayAmountStageProps extends Pick<PrivatePayScreenProps, 'state' | 'add'> {
  readonly onPaste: () => void;
}

/** What the payee is to get, what there is to spend, and what stands in the way. */
export function PrivatePayAmountStage({ state, add, onPaste }: PrivatePayAmountStageProps) {
  const { amountInput, blocker, payout, tdusdBalance } = state;
  // One test drives the figure's warning, the data-short mark and the choice between "only
  // available" and "available", so the three can't disagree.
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
        <PrivatePayObstacle state={state} onRetry={() => add(new PrivatePayQuoteRetried())} />
      </div>
    </div>
  );
}

/** Without it, the change of the last payment would seem to be gone. */
function Locked({ state: { tdusdBalance, tdusdLocked } }: Pick<PrivatePayAmountStageProps, 'state'>) {
  // An unknown balance counts as zero here, so that a locked part can be shown before the balance
  // arrives. The text above is left out instead, as a null balance must not read as "nothing
  // available".
  const unlocked = tdusdBalance ?? 0n;
  // The balance doesn't contain the locked part, so the total adds it: 0n unlocked and 9_597_585n
  // locked give a total of 9_597_585n.
  return <LockedLine asset={VerifiedAssets.tdUsd} total={unlocked + tdusdLocked} unlocked={unlocked} />;
}

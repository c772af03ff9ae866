/*
 * Asks whether a prepared shield is to be sent, with its amount and network fee. The view neither
 * sends nor closes anything: each button passes its answer to `onAnswer`, and the caller does the
 * rest.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { amountText } from '#/core/money/amount_text';
import { GlassButton } from '#/design_system/controls/glass_button';
import { ShieldIcon } from '#/design_system/icons/icons';
import { useUnreadButtons } from '#/design_system/payment/use_unread_taps';
import { IconBadge } from '#/design_system/surfaces/icon_badge';
import { PoolMessages } from '#/l10n/pool_messages';
import type { ShieldPlan } from '../../domain/shield_plan';
import styles from '../sheet.module.css';
import { SheetRow } from '../sheet_row';

interface ShieldConfirmViewProps {
  readonly coin: CoinType;
  /**
   * Amount and fee are shown separately. They are never masked here, so users see what they agree
   * to even if the home hides its amounts.
   */
  readonly plan: ShieldPlan;
  /**
   * Not called when the sheet is closed in another way, so the caller has to take a missing answer
   * as a no.
   */
  readonly onAnswer: (isConfirmed: boolean) => void;
}

export function ShieldConfirmView({ coin, plan, onAnswer }: ShieldConfirmViewProps) {
  // Spread over the element around both buttons, so it applies to sending and cancelling alike.
  const unread = useUnreadButtons();
  return (
    <>
      <IconBadge icon={ShieldIcon} />
      <h2 className={styles.title} data-key="shield_confirm_title">
        {PoolMessages.shieldConfirmTitle(amountText(plan.amount, coin))}
      </h2>
      <p className={styles.body}>{PoolMessages.shieldConfirmBody}</p>
      <dl className={styles.rows}>
        <SheetRow
          label={PoolMessages.shieldConfirmFee}
          value={amountText(plan.fee, coin)}
          viewKey="shield_confirm_fee"
        />
      </dl>
      <div className={styles.actions} {...unread}>
        <GlassButton
          label={PoolMessages.shieldConfirm}
          expand
          onPressed={() => onAnswer(true)}
          viewKey="shield_confirm_send"
        />
        <GlassButton
          label={PoolMessages.shieldCancel}
          variant="secondary"
          expand
          onPressed={() => onAnswer(false)}
          viewKey="shield_confirm_cancel"
        />
      </div>
    </>
  );
}

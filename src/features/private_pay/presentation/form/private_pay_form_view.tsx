/*
 * Lays out the form from the state and the callbacks it is given, and holds nothing itself. The
 * payee's row stays in place, while isTyping decides the rest: when true, the amount stage and the
 * dock are gone and only the review button stands above the keyboard; when false, both are there,
 * with the keypad and the same button inside the dock. As no state is kept here, the gallery can
 * draw it with sample states and empty callbacks.
 */
import type { KeypadKey } from '#/core/money/keypad_input';
import { AmountKeypad } from '#/design_system/controls/amount_keypad';
import { KeepsTyping } from '#/design_system/controls/keeps_typing';
import { ArrowRightIcon } from '#/design_system/icons/icons';
import { SendCtaBar } from '#/design_system/payment/send_cta_bar';
import { SendDockPanel } from '#/design_system/payment/send_dock_panel';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { speak } from '#/design_system/views/speak';
import { PrivatePayMessages } from '#/l10n/private_pay_messages';
import { SendMessages } from '#/l10n/send_messages';
import { PrivatePaySwitch } from '../parts/private_pay_switch';
import type { PrivatePayScreenProps } from '../private_pay_screen_props';
import { PrivatePayAmountStage } from './private_pay_amount_stage';
import { PrivatePayDock } from './private_pay_dock';
import styles from './private_pay_form_view.module.css';
import { type PrivatePayRecipientActions, PrivatePayRecipientRow } from './private_pay_recipient_row';
import { privatePayReviewLabel } from './private_pay_review_label';

interface PrivatePayFormViewProps extends PrivatePayScreenProps {
  /** The payee is being typed: the keyboard takes the place of the keypad. */
  readonly isTyping: boolean;
  /**
   * The row gets these as one object, while the other callbacks are spread over the stage, the
   * dock and the header.
   */
  readonly recipient: PrivatePayRecipientActions;
  readonly onKey: (key: KeypadKey) => void;
  readonly onPasteAmount: () => void;
  readonly onChooseToken: () => void;
  readonly onReview: () => void;
  readonly onTurnOff: () => void;
}

export function PrivatePayFormView({
  state,
  add,
  isTyping,
  recipient,
  onKey,
  onPasteAmount,
  onChooseToken,
  onReview,
  onTurnOff,
  onLeave,
}: PrivatePayFormViewProps) {
  // canReview is the one gate for the review: it decides the button's press, its arrow and the
  // keypad's enter key. The blocker only adds the busy look, while a price or the balance is
  // awaited.
  const { blocker, canReview, payout } = state;
  // A function, since the button is drawn in two places: without a backdrop above the keyboard,
  // and with the dock's surface behind it below the keypad.
  const callToAction = (backdrop?: string) => (
    <SendCtaBar
      label={privatePayReviewLabel(state)}
      onPressed={canReview ? onReview : undefined}
      trailingSvg={canReview && <ArrowRightIcon size={22} strokeWidth={2.2} />}
      busy={blocker === 'quoting' || blocker === 'balance'}
      backdrop={backdrop}
      padding="6px 20px 8px"
      viewKey="private_pay_review"
    />
  );
  // Enter on the keypad speaks the button's label when the review isn't possible, so the key still
  // tells what is missing. The decimal key goes away only for a payout with 0 decimals; without a
  // payout, undefined !== 0 holds and the key stays.
  return (
    <main className={styles.page}>
      <PushScreenHeader
        title={PrivatePayMessages.title}
        onBack={onLeave}
        trailing={<PrivatePaySwitch isOn onTap={onTurnOff} />}
      />
      <PrivatePayRecipientRow state={state} isTyping={isTyping} actions={recipient} />
      <div className={styles.middle}>
        {!isTyping && <PrivatePayAmountStage state={state} add={add} onPaste={onPasteAmount} />}
      </div>
      {isTyping ? (
        <div className={styles.aboveKeyboard}>
          <KeepsTyping isOn={canReview}>{callToAction()}</KeepsTyping>
        </div>
      ) : (
        <PrivatePayDock state={state} onChooseToken={onChooseToken}>
          <AmountKeypad
            allowDecimal={payout?.inputDecimals !== 0}
            decimalLabel={SendMessages.decimalPoint}
            deleteLabel={SendMessages.deleteDigit}
            onKey={onKey}
            onEnter={canReview ? onReview : () => speak(privatePayReviewLabel(state))}
            onPaste={onPasteAmount}
          />
          {callToAction(SendDockPanel.surface)}
        </PrivatePayDock>
      )}
    </main>
  );
}

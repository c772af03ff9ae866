/*
 * Lays out the send form from a state and handlers that are passed in, and keeps nothing itself.
 * The header, the recipient and, for coins that use one, the memo stay in place, while the lower
 * part has two arrangements. While the recipient is typed, contact suggestions and the review
 * button fill it; otherwise the amount, the dock and the keypad do. Review can be reached from the
 * button in both and from the keypad's enter key, each time only if the state allows it.
 */
import type { ReactNode } from 'react';
import type { Contact } from '#/core/contacts/contact';
import type { KeypadKey } from '#/core/money/keypad_input';
import { AmountKeypad } from '#/design_system/controls/amount_keypad';
import { KeepsTyping } from '#/design_system/controls/keeps_typing';
import { ArrowRightIcon } from '#/design_system/icons/icons';
import { SendCtaBar } from '#/design_system/payment/send_cta_bar';
import { SendDockPanel } from '#/design_system/payment/send_dock_panel';
import { PushScreenHeader } from '#/design_system/surfaces/push_screen_header';
import { speak } from '#/design_system/views/speak';
import { SendMessages } from '#/l10n/send_messages';
import type { SendScreenProps } from '../send_screen_props';
import { SendAmountStage } from './amount/send_amount_stage';
import { reviewLabel } from './dock/review_label';
import { SendDock } from './dock/send_dock';
import { SendMemoRow } from './memo/send_memo_row';
import type { RecipientActions } from './recipient/recipient_actions';
import { SendContactSuggestions } from './recipient/send_contact_suggestions';
import { SendRecipientRow } from './recipient/send_recipient_row';
import type { SendFormSheets } from './send_form_sheets';
import styles from './send_form_view.module.css';

interface SendFormViewProps extends SendScreenProps {
  /** Those of the wallet's coin. */
  readonly contacts: readonly Contact[];
  /** The recipient is being typed: contacts take the place of the amount, and the keyboard that of the keypad. */
  readonly isTyping: boolean;
  /**
   * Picking a suggestion and leaving the list go through these as well, so the row and the list
   * end the typing in the same way.
   */
  readonly recipient: RecipientActions;
  readonly sheets: SendFormSheets;
  /**
   * Gets the key, not the new amount: applying it to the input is left to the owner of the state.
   */
  readonly onKey: (key: KeypadKey) => void;
  /**
   * Called from the amount itself and from the keypad.
   */
  readonly onPasteAmount: () => void;
  readonly onReview: () => void;
  /** At the end of the header. */
  readonly privatePay?: ReactNode;
}

export function SendFormView({
  state,
  add,
  contacts,
  isTyping,
  recipient,
  sheets,
  onKey,
  onPasteAmount,
  onReview,
  onLeave,
  privatePay,
}: SendFormViewProps) {
  const { amountDenomination, asset, canReview, reviewBlocker, status } = state;
  // While the payment is being prepared the keypad is inert and the memo cannot be opened, so what
  // is being checked does not change through them.
  const isBusy = status === 'validating';
  // A function, because the button stands in two places: above the keyboard without a backdrop,
  // and in the dock with the dock's own surface behind it. Without a handler it cannot be pressed,
  // and its label comes from the same state. The arrow is shown only when nothing blocks the
  // review.
  const callToAction = (backdrop?: string) => (
    <SendCtaBar
      label={reviewLabel(state)}
      onPressed={canReview ? onReview : undefined}
      trailingSvg={reviewBlocker === null && <ArrowRightIcon size={22} strokeWidth={2.2} />}
      busy={isBusy}
      backdrop={backdrop}
      padding="6px 20px 8px"
      viewKey="send_review"
    />
  );
  // The decimal key depends on the unit as well as the asset: an asset with 0 decimals still gets
  // it while the amount is in fiat. If review is not possible, the keypad's enter key speaks the
  // button's label instead of doing nothing.
  return (
    <main className={styles.page}>
      <PushScreenHeader title={SendMessages.send} onBack={onLeave} trailing={privatePay} />
      <SendRecipientRow state={state} contacts={contacts} isTyping={isTyping} actions={recipient} />
      {state.usesMemoField && (
        <SendMemoRow
          memo={state.memo}
          isRefused={!state.destinationAcceptsComment}
          onTap={isBusy ? undefined : sheets.writeMemo}
        />
      )}
      <div className={styles.middle}>
        {isTyping ? (
          <KeepsTyping>
            <SendContactSuggestions
              contacts={contacts}
              query={state.destination}
              onPick={recipient.pick}
              onLeave={recipient.stopTyping}
            />
          </KeepsTyping>
        ) : (
          <SendAmountStage state={state} add={add} onPaste={onPasteAmount} />
        )}
      </div>
      {isTyping ? (
        <div className={styles.aboveKeyboard}>
          <KeepsTyping isOn={canReview}>{callToAction()}</KeepsTyping>
        </div>
      ) : (
        <SendDock state={state} onChooseFeeSpeed={sheets.chooseFeeSpeed} onChooseAsset={sheets.chooseAsset}>
          <div className={styles.keypad} inert={isBusy}>
            <AmountKeypad
              allowDecimal={amountDenomination === 'fiat' || asset.decimals > 0}
              decimalLabel={SendMessages.decimalPoint}
              deleteLabel={SendMessages.deleteDigit}
              onKey={onKey}
              onEnter={canReview ? onReview : () => speak(reviewLabel(state))}
              onPaste={onPasteAmount}
            />
          </div>
          {callToAction(SendDockPanel.surface)}
        </SendDock>
      )}
    </main>
  );
}

/*
 * Draws the swap form from the bloc's state and the amount typed on the keypad, which can run
 * ahead of that state. The legs panel comes first; the recipient fields below it show only with
 * the rate toggle: a refund field for who pays from outside, a destination field otherwise. The
 * dock holds the keypad, which gives way while an input has the focus, and the button. Button and
 * enter key share one callback, undefined while the form can't go on; enter then speaks the
 * button's label instead.
 */
import type { KeypadKey } from '#/core/money/keypad_input';
import { AmountKeypad } from '#/design_system/controls/amount_keypad';
import { KeepsTyping } from '#/design_system/controls/keeps_typing';
import { SendDockPanel } from '#/design_system/payment/send_dock_panel';
import { speak } from '#/design_system/views/speak';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import type { SwapLegsActions } from '../legs/swap_legs_actions';
import { SwapLegsPanel } from '../legs/swap_legs_panel';
import { SwapCtaBar } from '../parts/swap_cta_bar';
import type { RecipientTools } from '../recipients/recipient_tools';
import { SwapDestinationField } from '../recipients/swap_destination_field';
import { SwapRefundField } from '../recipients/swap_refund_field';
import { WalletDestinationChip } from '../recipients/wallet_destination_chip';
import type { SwapScreenProps } from '../swap_screen_props';
import { swapContinueLabel } from './swap_continue_label';
import styles from './swap_form_view.module.css';
import type { FieldFocus } from './use_field_focus';
import { useRevealedFields } from './use_revealed_fields';

/** What the form takes besides the state. */
export interface SwapFormParts {
  /** Whether somebody writes an address at the moment. */
  readonly focus: FieldFocus;
  /** What the keypad has written so far. */
  readonly typed: string;
  readonly legs: SwapLegsActions;
  readonly recipients: RecipientTools;
  /** Left out: the coins can only go into the open wallet. */
  readonly onSwitchReceiver?: () => void;
  readonly onKey: (key: KeypadKey) => void;
  /**
   * Reached only while the state can be confirmed. It goes on with the amount of the state, not
   * with typed text that the state doesn't have yet.
   */
  readonly onContinue: () => void;
}

/** What for what, how much, and where it goes. */
export function SwapFormView({
  state,
  add,
  focus: { isTyping, handlers },
  typed,
  legs,
  recipients,
  onSwitchReceiver,
  onKey,
  onContinue,
}: SwapScreenProps & SwapFormParts) {
  const { amountText, canConfirm, isSyncSettled, showsRateToggle, typingDecimals, walletAddress } = state;
  // The element behind this ref exists only while the rate toggle shows. Without it the hook finds
  // null and scrolls nothing.
  const fields = useRevealedFields(state);
  // Only the texts are compared: with 5 in the state and 51 typed it is true, and deleting the 1
  // makes it false at once, even if the timer of the typed text still runs.
  const isPending = typed !== amountText;
  // Who pays from outside has no review, which would show another amount than the one that stands here.
  const goOn = canConfirm && !(isPending && state.isPaidFromOutside) ? onContinue : undefined;
  const label = swapContinueLabel(state, isPending);
  return (
    <div className={styles.form}>
      <div className={styles.content} {...handlers}>
        <SwapLegsPanel state={state} typed={typed} actions={legs} />
        {showsRateToggle && (
          <div ref={fields} className={styles.fields}>
            {state.isPaidFromOutside ? (
              <>
                <WalletDestinationChip address={walletAddress} onSwitch={onSwitchReceiver} />
                <SwapRefundField state={state} add={add} />
              </>
            ) : (
              <SwapDestinationField state={state} add={add} tools={recipients} />
            )}
          </div>
        )}
      </div>
      <div className={styles.dock} data-lower-bar>
        {!isTyping && (
          <AmountKeypad
            allowDecimal={typingDecimals > 0}
            decimalLabel={SwapFormMessages.decimalPoint}
            deleteLabel={SwapFormMessages.deleteDigit}
            onKey={onKey}
            onEnter={goOn ?? (() => speak(label))}
            onPaste={legs.pasteAmount}
          />
        )}
        <KeepsTyping isOn={isTyping && canConfirm}>
          <SwapCtaBar
            label={label}
            onPressed={goOn}
            syncing={!isSyncSettled}
            backdrop={SendDockPanel.surface}
            padding="6px 20px 8px"
            viewKey="swap_continue"
          />
        </KeepsTyping>
      </div>
    </div>
  );
}

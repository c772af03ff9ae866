/*
 * Turns what is done on the keypad form into events for `add`, while the amount and status that it
 * shows come back in `state`. What it holds itself is whether somebody is typing: the recipient
 * actions begin that, and one `stopTyping` ends it for the keyboard hook, the pop scope, private
 * pay and the review button. Two effects ask anew about an alias, one when trouble ends or typing
 * begins or ends, the other by a timer.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { applyKeypadKey, keypadInputFrom } from '#/core/money/keypad_input';
import type { ScanResult } from '#/core/payment_links/scan_result';
import { useConnectionTrouble } from '#/core/session/use_connection_trouble';
import { useKeyboardClosed } from '#/design_system/controls/use_keyboard_closed';
import { contactsCubitToken } from '#/features/contacts/presentation/contacts_cubit';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { startTimer } from '#/toolkit/timers';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { useIsShown } from '#/toolkit/use_is_shown';
import { SendAliasRetried, SendAmountChanged, SendReviewRequested } from '../send_event';
import type { SendScreenProps } from '../send_screen_props';
import { useRecipientActions } from './recipient/use_recipient_actions';
import type { SendFormSheets } from './send_form_sheets';
import { SendFormView } from './send_form_view';
import type { SendPrivatePay } from './send_private_pay';

export interface SendKeypadFormProps extends SendScreenProps {
  /** Null when the user comes back without a code. */
  readonly scan: () => Promise<ScanResult | null>;
  readonly sheets: SendFormSheets;
  /** Left out: it isn't offered. */
  readonly privatePay?: SendPrivatePay;
}

const centDigits = 2;
const aliasRetryMs = 10_000;

/** Whom to pay, and how much. */
export function SendKeypadForm({ state, add, onLeave, scan, sheets, privatePay }: SendKeypadFormProps) {
  const { amountDenomination, amountInput, asset, coin, status } = state;
  // One limit for both ways to enter an amount, by key and by paste. Fiat gets 2 decimals whatever
  // the asset has; otherwise an asset with 8 decimals takes eight.
  const maxDecimals = amountDenomination === 'fiat' ? centDigits : asset.decimals;
  const isShown = useIsShown();
  const [isTyping, setIsTyping] = useState(false);
  const stopTyping = () => setIsTyping(false);
  useKeyboardClosed(stopTyping);
  usePopScope(!isTyping, stopTyping);
  const recipient = useRecipientActions({
    coin,
    add,
    privatePay,
    scan,
    stopTyping,
    notice: state.requestNotice,
    startTyping: () => setIsTyping(true),
  });
  // An alias that nobody could be asked about would stay dead until it is typed anew.
  const trouble = useConnectionTrouble();
  // As an effect event it calls the latest `add` without being a dependency, so a new `add`
  // neither reruns the effects nor starts the ten seconds over.
  const retryAlias = useEffectEvent(() => add(new SendAliasRetried()));
  // biome-ignore lint/correctness/useExhaustiveDependencies: To leave the field is a reason too.
  useEffect(() => {
    // Also true on the first run, and both when typing begins and when it ends. The event goes out
    // whether or not an alias is waiting.
    if (trouble === null) {
      retryAlias();
    }
  }, [trouble, isTyping]);
  // A boolean, so that the timer's effect reruns only when 'invalid' is entered or left, not on
  // other changes of the status.
  const isAliasInvalid = state.aliasStatus === 'invalid';
  // A short trouble is over before anybody notices it.
  useEffect(() => (isAliasInvalid ? startTimer(aliasRetryMs, retryAlias) : undefined), [isAliasInvalid]);
  const contacts = useBlocState(sl.get(contactsCubitToken), ({ contacts }) =>
    contacts.filter((contact) => contact.coin === coin),
  );

  const pasteAmount = async () => {
    const text = await sl.get(deviceToken).clipboard.readText();
    const amount = keypadInputFrom(text ?? '', maxDecimals);
    // Asked after the clipboard has answered, as the form may be out of sight by then. Text
    // without a usable amount gives '' and leaves the entered amount alone.
    if (amount !== '' && isShown()) {
      add(new SendAmountChanged({ amount }));
    }
  };
  // Withheld from the switch while the status is 'validating', which disables it.
  const turnOnPrivatePay = () => {
    stopTyping();
    privatePay?.turnOn();
  };
  return (
    <SendFormView
      state={state}
      add={add}
      onLeave={onLeave}
      contacts={contacts}
      isTyping={isTyping}
      recipient={recipient}
      sheets={sheets}
      onKey={(key) => add(new SendAmountChanged({ amount: applyKeypadKey(amountInput, key, maxDecimals) }))}
      onPasteAmount={() => void pasteAmount()}
      onReview={() => {
        stopTyping();
        add(new SendReviewRequested());
      }}
      privatePay={privatePay?.buildSwitch(status === 'validating' ? undefined : turnOnPrivatePay)}
    />
  );
}

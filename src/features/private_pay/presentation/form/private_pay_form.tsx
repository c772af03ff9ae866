/*
 * Turns what the user does in the form into events, and keeps for itself only whether the payee is
 * being typed. Scanned and pasted payees meet in accept, which hands a Zano request to the
 * ordinary payment and sends the others on as an event. Amounts from the keypad and the clipboard
 * become input text before they are sent. Answers that had to be waited for are dropped once the
 * form is no longer shown. The drawing is left to PrivatePayFormView.
 */
import { useState } from 'react';
import { applyKeypadKey, keypadInputFrom } from '#/core/money/keypad_input';
import { parseScannedText } from '#/core/payment_links/parse_scanned_text';
import type { ScanResult } from '#/core/payment_links/scan_result';
import { useKeyboardClosed } from '#/design_system/controls/use_keyboard_closed';
import type { ScannedRequest } from '#/features/send/presentation/send_event';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useIsShown } from '#/toolkit/use_is_shown';
import { isZanoRequest, paymentRequestOfScan } from '../../domain/handoff';
import type { PrivatePayPayout } from '../../domain/private_pay_payout';
import { showPrivatePayTokenSheet } from '../parts/show_private_pay_token_sheet';
import {
  PrivatePayAmountChanged,
  PrivatePayPayoutSelected,
  PrivatePayRecipientChanged,
  PrivatePayRequestReceived,
  PrivatePayReviewRequested,
} from '../private_pay_event';
import type { PrivatePayScreenProps } from '../private_pay_screen_props';
import { PrivatePayFormView } from './private_pay_form_view';

export interface PrivatePayFormTools {
  /** Null when the user comes back without a code. */
  readonly scan: () => Promise<ScanResult | null>;
  /** Back to ordinary payments. */
  readonly onTurnOff: () => void;
  /** An ordinary payment takes it from here. */
  readonly onZanoRequest: (request: ScannedRequest) => void;
}

/** Until a token is chosen, as most of them have. */
const usualDecimals = 6;
/**
 * The widest fraction read from pasted text. It is wider than the usual one, so that digits too
 * many are still there to be noticed instead of being cut off early.
 */
const mostDecimals = 18;

/** Whom to pay on another chain, and how much they are to get. */
export function PrivatePayForm({
  state,
  add,
  onLeave,
  onTurnOff,
  onZanoRequest,
  scan,
}: PrivatePayScreenProps & PrivatePayFormTools) {
  const { amountInput, payout } = state;
  const router = useRouter();
  // A function to be called after a wait, not a value: the form may have gone while the clipboard,
  // the scanner or the sheet was open.
  const isShown = useIsShown();
  const [isTyping, setIsTyping] = useState(false);
  const stopTyping = () => setIsTyping(false);
  useKeyboardClosed(stopTyping);
  usePopScope(!isTyping, stopTyping);

  // The typing ends first, as the payee is now complete, whichever way the request goes.
  const accept = (result: ScanResult, raw: string) => {
    stopTyping();
    const request = paymentRequestOfScan(result);
    if (isZanoRequest(request)) {
      // The scan result itself is passed on, not the request made from it, which only decides the
      // way.
      onZanoRequest(result);
    } else {
      add(new PrivatePayRequestReceived({ request, raw }));
    }
  };
  const readClipboard = async () => {
    const text = await sl.get(deviceToken).clipboard.readText();
    // No text, blank text and a form no longer shown all come out as an empty string, so callers
    // need a single test.
    return isShown() ? (text?.trim() ?? '') : '';
  };
  const recipient = {
    startTyping: () => setIsTyping(true),
    stopTyping,
    type: (input: string) => add(new PrivatePayRecipientChanged({ input })),
    // Clearing sends the same event as typing does, with an empty input, so the state has one way
    // to change the payee by hand.
    clear() {
      stopTyping();
      add(new PrivatePayRecipientChanged({ input: '' }));
    },
    async paste() {
      const text = await readClipboard();
      if (text !== '') {
        accept(parseScannedText(text, false), text);
      }
    },
    async scan() {
      const result = await scan();
      if (result && isShown()) {
        // A scan hands over its address as the raw text, where a paste hands over the whole
        // trimmed clipboard.
        accept(result, result.address);
      }
    },
  };
  const pasteAmount = async () => {
    // Null means that the pasted text is unusable, and the amount already entered stays as it is.
    const input = pastedAmount(await readClipboard(), payout);
    if (input !== null) {
      add(new PrivatePayAmountChanged({ input }));
    }
  };
  const chooseToken = async () => {
    // The present payout goes in to be marked in the list. Only the key of the chosen one is sent
    // on.
    const chosen = await showPrivatePayTokenSheet(router, payout);
    if (chosen && isShown()) {
      add(new PrivatePayPayoutSelected({ key: chosen.key }));
    }
  };
  return (
    <PrivatePayFormView
      state={state}
      add={add}
      onLeave={onLeave}
      isTyping={isTyping}
      recipient={recipient}
      onKey={(key) => {
        // The payout's own number of decimals limits the keys. The fallback applies only without a
        // payout, since ?? lets a payout with 0 decimals keep its 0.
        const decimals = payout?.inputDecimals ?? usualDecimals;
        add(new PrivatePayAmountChanged({ input: applyKeypadKey(amountInput, key, decimals) }));
      }}
      onPasteAmount={() => void pasteAmount()}
      onChooseToken={() => void chooseToken()}
      onReview={() => {
        // The review can be asked for from above the keyboard too, so the typing has to end before
        // the event goes out.
        stopTyping();
        add(new PrivatePayReviewRequested());
      }}
      onTurnOff={() => {
        stopTyping();
        onTurnOff();
      }}
    />
  );
}

/** Never less than what was pasted. Null: that is no amount for the payout. */
function pastedAmount(text: string, payout: PrivatePayPayout | null): string | null {
  const input = keypadInputFrom(text, mostDecimals);
  if (input === '') {
    return null;
  }
  if (!payout) {
    // Without a payout a longer fraction is refused, not shortened: 1.123456 has six digits and is
    // kept, 1.1234567 has seven and gives null. A whole number has no second part and counts as
    // zero digits.
    return (input.split('.')[1] ?? '').length > usualDecimals ? null : input;
  }
  // The payout turns the text into its own amount and back, so the input that comes out is in the
  // form the payout uses.
  const amount = payout.amountFromDecimal(input);
  return amount ? payout.inputFor(amount) : null;
}

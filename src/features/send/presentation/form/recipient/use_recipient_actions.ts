/*
 * Turns every way of naming a recipient into events for the send state. Plain text and contacts
 * become a changed destination, while a parsed request goes to Private Pay first and becomes a
 * scanned request if that does not take it. Two effects work beside the returned actions: one
 * accepts targets left by other screens, the other shows a notice from the state and reports it as
 * shown.
 */
import { useEffect, useEffectEvent } from 'react';
import type { CoinType } from '#/core/coins/coin_type';
import type { Contact } from '#/core/contacts/contact';
import { sendTargetFor } from '#/core/contacts/contact_labels';
import { parseScannedText } from '#/core/payment_links/parse_scanned_text';
import type { ScanResult } from '#/core/payment_links/scan_result';
import { pendingSendTargetToken } from '#/core/session/pending_send_target';
import { showContactPickerSheet } from '#/features/contacts/presentation/contact_picker_sheet';
import { scanRejectionMessage } from '#/features/scanner/domain/scan_rejection_message';
import { SendMessages } from '#/l10n/send_messages';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useSnackBar } from '#/toolkit/overlays/use_snack_bar';
import { useIsShown } from '#/toolkit/use_is_shown';
import {
  type ScannedRequest,
  SendDestinationChanged,
  SendPaymentRequestScanned,
  SendRequestNoticeShown,
} from '../../send_event';
import type { SendRequestNotice } from '../../send_fields';
import type { SendScreenProps } from '../../send_screen_props';
import type { SendPrivatePay } from '../send_private_pay';
import type { RecipientActions } from './recipient_actions';

interface RecipientEntry extends Pick<SendScreenProps, 'add'> {
  readonly coin: CoinType;
  readonly notice: SendRequestNotice | null;
  readonly scan: () => Promise<ScanResult | null>;
  readonly privatePay?: SendPrivatePay;
  readonly startTyping: () => void;
  readonly stopTyping: () => void;
}

/** Whatever names a recipient ends the typing. What another screen has left for this one is filled in at once. */
export function useRecipientActions({
  coin,
  add,
  notice,
  privatePay,
  scan,
  startTyping,
  stopTyping,
}: RecipientEntry): RecipientActions {
  const router = useRouter();
  const say = useSnackBar();
  const isShown = useIsShown();
  const change = (destination: string) => add(new SendDestinationChanged({ destination }));
  const set = (destination: string) => {
    stopTyping();
    change(destination);
  };
  // A true answer from handOver means that the request is dealt with, and no event follows.
  // Without Private Pay the answer is undefined, so the event is added.
  const accept = (request: ScannedRequest) => {
    stopTyping();
    if (!privatePay?.handOver(request, request.address)) {
      add(new SendPaymentRequestScanned({ request }));
    }
  };
  const pick = (contact: Contact) => set(sendTargetFor(contact));
  const enter = (copied: string) => {
    const text = copied.trim();
    const { problem, ...request } = parseScannedText(text, false);
    if (text.startsWith('@')) {
      set(text);
    } else if (request.address) {
      accept(request);
    } else if (problem) {
      stopTyping();
      say(scanRejectionMessage(problem));
    } else {
      set(text);
    }
  };

  // An effect event sees the props of the latest render, so the listener below can be added once
  // and still use the current coin, Private Pay and add.
  const acceptPending = useEffectEvent(() => {
    const target = sl.get(pendingSendTargetToken).take();
    if (target?.address) {
      accept(target);
    }
  });
  // The first call is for a target that was set before this screen was there, the listener for
  // those set while it is open. What addListener returns is run as the cleanup.
  useEffect(() => {
    acceptPending();
    return sl.get(pendingSendTargetToken).addListener(() => acceptPending());
  }, []);

  const tell = useEffectEvent((notice: SendRequestNotice) => {
    say(noticeText(notice, coin));
    add(new SendRequestNoticeShown());
  });
  // Depends on the notice alone, so another render with the same notice does not tell it twice.
  useEffect(() => {
    if (notice) {
      tell(notice);
    }
  }, [notice]);

  return {
    startTyping,
    stopTyping,
    pick,
    clear: () => set(''),
    type(text) {
      // Typed text that Private Pay can pay empties the destination and ends the typing before it
      // is handed over, with spaces around it removed.
      if (privatePay?.canPay(text)) {
        set('');
        privatePay.handOver(parseScannedText(text.trim(), false), text.trim());
      } else {
        change(text);
      }
    },
    enter,
    async paste() {
      const text = await sl.get(deviceToken).clipboard.readText();
      // Reading the clipboard takes time, and the user may have left meanwhile, so whether the
      // screen is shown is asked after the wait. The address book and the scanner do the same.
      if (text?.trim() && isShown()) {
        enter(text);
      }
    },
    async openAddressBook() {
      const contact = await showContactPickerSheet(router, coin);
      if (contact && isShown()) {
        pick(contact);
      }
    },
    async scan() {
      // This is the scan function passed in, not the method around it, whose name is not in scope
      // here.
      const result = await scan();
      if (result?.address && isShown()) {
        accept(result);
      }
    },
  };
}

function noticeText(notice: SendRequestNotice, { displayName }: CoinType): string {
  switch (notice) {
    case 'wrongNetwork':
      return SendMessages.sendScanWrongNetwork(displayName);
    case 'unknownNetwork':
      return scanRejectionMessage(notice);
    case 'unknownAsset':
      return SendMessages.unknownAsset;
  }
}

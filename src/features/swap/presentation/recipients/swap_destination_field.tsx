/*
 * Lets the user enter the address that the swap pays out to, along with a memo where one is
 * required. The text lives in the bloc's state: typing, pasting, scanning, choosing and clearing
 * all send the same event, and the field shows what comes back. Only the focus is kept here, to
 * hold back errors while somebody types. Notes below the field name a known recipient or say what
 * is wrong.
 */
import { useState } from 'react';
import { SwapRoute } from '#/core/swaps/swap_route';
import {
  CloseIcon,
  ContactsIcon,
  ErrorCircleIcon,
  PasteIcon,
  ScannerIcon,
} from '#/design_system/icons/icons';
import { useKnownRecipient } from '#/features/contacts/presentation/use_known_recipient';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import type { SwapScreenProps } from '../swap_screen_props';
import { UnifiedSwapDestinationChanged, UnifiedSwapMemoChanged } from '../unified_swap_event';
import { FieldNote } from './field_note';
import type { RecipientTools } from './recipient_tools';
import styles from './swap_destination_field.module.css';
import { SwapFieldIconButton } from './swap_field_icon_button';
import { SwapTextField } from './swap_text_field';

interface SwapDestinationFieldProps extends SwapScreenProps {
  readonly tools: RecipientTools;
}

/** Where a provider pays out to. */
export function SwapDestinationField({ state, add, tools }: SwapDestinationFieldProps) {
  // The check of the address has to be exactly false to count as a failure, so a result that is
  // still open shows no error.
  const { destinationAddress: address, destinationAddressOk, memoRequired, to } = state;
  // Kept here because it matters to nothing but the notes and the error icon. Leaving the field is
  // what lets an error appear.
  const [isFocused, setIsFocused] = useState(false);
  // Without a wallet coin for the asset there are no own wallets or contacts to choose from, so
  // the picker is left out and the hint is worded differently.
  const coin = SwapRoute.walletCoinFor(to);
  // Called on every render, with or without a coin, as React needs hooks to run in the same order
  // each time.
  const recipient = useKnownRecipient(address, coin);
  const ticker = to.displayTicker;
  // The name goes into notes that say what this provider asks for or can't do.
  const provider = state.selectedQuote?.name ?? '';
  // Who is typing knows that it isn't whole yet.
  const isInvalid = destinationAddressOk === false && !isFocused;
  // Passes the text on as it is, spaces included. Trimming here would change what the user is
  // typing under the cursor.
  const change = (text: string) => add(new UnifiedSwapDestinationChanged({ address: text }));
  // Common end of pasting, scanning and choosing: waits for the tool, then replaces the whole
  // address with what it found. The buttons don't wait for it, so the field can still be edited in
  // the meantime, and a late result overwrites that.
  const fill = async (found: Promise<string | null>) => {
    const text = (await found)?.trim();
    // Null and text of nothing but spaces both stop here, so coming back without an address keeps
    // the one that was there. " abc " arrives as "abc".
    if (text) {
      change(text);
    }
  };
  // An invalid address rules out the other two notes on it: the recipient's name and the demand
  // for a transparent address. The memo part stands apart from these and shows either the input or
  // the warning, not both.
  return (
    <div className={styles.fields}>
      <SwapTextField
        value={address}
        hint={coin ? SwapFormMessages.addressOf(ticker) : SwapFormMessages.xSwapDestinationHintTicker(ticker)}
        icon={isInvalid && <ErrorCircleIcon size={20} />}
        isInvalid={isInvalid}
        isAddress
        enterKeyHint="done"
        viewKey="swap_destination_field"
        onChanged={change}
        onFocus={() => setIsFocused(true)}
        onBlur={() => setIsFocused(false)}
        trailing={
          <>
            {coin && (
              <SwapFieldIconButton
                label={SwapFormMessages.chooseRecipient}
                icon={ContactsIcon}
                isAccented
                viewKey="swap_receiver_picker"
                onPressed={() => void fill(tools.choose(coin))}
              />
            )}
            {address.trim() === '' ? (
              <>
                <SwapFieldIconButton
                  label={SwapFormMessages.pasteAddress}
                  icon={PasteIcon}
                  viewKey="swap_receiver_paste"
                  onPressed={() => void fill(tools.paste())}
                />
                <SwapFieldIconButton
                  label={SwapFormMessages.scanAddress}
                  icon={ScannerIcon}
                  viewKey="swap_receiver_scan"
                  onPressed={() => void fill(tools.scan())}
                />
              </>
            ) : (
              <SwapFieldIconButton
                label={SwapFormMessages.clearAddress}
                icon={CloseIcon}
                viewKey="swap_receiver_clear"
                onPressed={() => change('')}
              />
            )}
          </>
        }
      />
      {recipient && !isInvalid && (
        <FieldNote tone="name" viewKey="swap_destination_named">
          {recipient.label}
        </FieldNote>
      )}
      {isInvalid ? (
        <FieldNote tone="error" viewKey="swap_destination_invalid">
          {SwapFormMessages.xSwapInvalidAddress(ticker)}
        </FieldNote>
      ) : (
        state.destinationNeedsTransparentZcash &&
        !isFocused && (
          <FieldNote tone="error" viewKey="swap_destination_transparent_zec">
            {SwapFormMessages.xSwapTransparentZecOnly(provider)}
          </FieldNote>
        )
      )}
      {memoRequired ? (
        <div className={styles.memo}>
          <SwapTextField
            value={state.destinationMemo}
            hint={SwapFormMessages.memoTag}
            enterKeyHint="done"
            viewKey="swap_destination_memo"
            onChanged={(memo) => add(new UnifiedSwapMemoChanged({ memo }))}
          />
        </div>
      ) : (
        // Without a quote there is nobody yet who couldn't.
        state.payoutMemoUnsupported &&
        provider && (
          <FieldNote tone="warning" viewKey="swap_memo_unsupported">
            {SwapFormMessages.xSwapPayoutMemoUnsupported(provider, ticker)}
          </FieldNote>
        )
      )}
    </div>
  );
}

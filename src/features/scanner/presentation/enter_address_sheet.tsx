/*
 * Offers a sheet with one text field and resolves with what the person gives. The route carries
 * the result: closing it with the address settles the promise of showEnterAddressSheet, and Cancel
 * closes it with nothing. Enter and the confirming button both hand over the trimmed text, and
 * neither does so while that text is empty.
 */
import { type KeyboardEvent, useRef, useState } from 'react';
import { exactText } from '#/design_system/controls/exact_text';
import { KeepsText } from '#/design_system/controls/keeps_text';
import { TextArea } from '#/design_system/controls/text_area';
import { PasteIcon } from '#/design_system/icons/icons';
import { ScannerMessages } from '#/l10n/scanner_messages';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { useRoute } from '#/toolkit/navigation/use_route';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import styles from './enter_address_sheet.module.css';

/** Lets the person type or paste. Resolves with the trimmed text, or null. */
export function showEnterAddressSheet(router: Router, hint: string): Promise<string | null> {
  return showSheet<string>(router, () => <EnterAddressSheet hint={hint} />, {
    label: ScannerMessages.enterAddress,
    transparent: true,
  });
}

function EnterAddressSheet({ hint }: { hint: string }) {
  const route = useRoute<string>();
  const [text, setText] = useState('');
  const field = useRef<HTMLTextAreaElement>(null);
  // Derived on each render while the state keeps the raw text, so a space isn't taken away as it
  // is typed.
  const address = text.trim();

  const paste = async () => {
    // A missing or blank clipboard text ends up falsy and leaves the field as it was. Any other
    // text replaces what was typed, without the spaces around it.
    const pasted = (await sl.get(deviceToken).clipboard.readText())?.trim();
    if (pasted) {
      setText(pasted);
      // Pressing the button can take the focus from the field; with it back there, Enter confirms
      // the pasted address.
      field.current?.focus();
    }
  };
  const takeOnEnter = (event: KeyboardEvent) => {
    // While an input method is composing, Enter confirms its suggestion and must not close the
    // sheet.
    if (event.key === 'Enter' && !event.nativeEvent.isComposing) {
      event.preventDefault(); // An address has one line.
      if (address !== '') {
        route.close(address);
      }
    }
  };
  return (
    <KeepsText isFilled={address !== ''}>
      <div className={styles.sheet}>
        <h2 className="title-large">{ScannerMessages.enterAddress}</h2>
        <TextArea
          ref={field}
          fewestLines={1}
          mostLines={3}
          hint={hint}
          value={text}
          {...exactText}
          autoFocus
          enterKeyHint="done"
          viewKey="scan_address_field"
          onChange={({ target }) => setText(target.value)}
          onKeyDown={takeOnEnter}
          trailing={
            <button
              type="button"
              className={styles.paste}
              aria-label={ScannerMessages.paste}
              data-key="scan_paste"
              data-ripple
              onClick={() => void paste()}
            >
              <PasteIcon />
            </button>
          }
        />
        <div className={styles.actions}>
          <button type="button" className="text-button" data-ripple onClick={() => route.close()}>
            {ScannerMessages.cancel}
          </button>
          <button
            type="button"
            className="filled-button"
            disabled={address === ''}
            data-key="scan_use_address"
            data-ripple
            onClick={() => route.close(address)}
          >
            {ScannerMessages.useAddress}
          </button>
        </div>
      </div>
    </KeepsText>
  );
}

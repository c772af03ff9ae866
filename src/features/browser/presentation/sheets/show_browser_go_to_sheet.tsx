/*
 * Asks for an address and resolves with its normalized form. The text begins as the given address
 * and lives in the component; Enter and the button share one submit. Text that cannot be
 * normalized stays in the field with an error until it is changed.
 */
import { useState } from 'react';
import { BrowserUrl } from '#/core/browser/browser_url';
import { GlassButton } from '#/design_system/controls/glass_button';
import { BrowserMessages } from '#/l10n/browser_messages';
import type { Router } from '#/toolkit/navigation/router';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { BrowserTextField } from '../parts/browser_text_field';
import styles from './browser_sheet.module.css';

/** Resolves with an address, or null. */
export function showBrowserGoToSheet(router: Router, url: string): Promise<string | null> {
  return showSheet<string>(
    router,
    (route) => <BrowserGoTo url={url} onGo={(address) => route.close(address)} />,
    { label: BrowserMessages.goToAddress, dragHandle: true },
  );
}

export function BrowserGoTo({ url, onGo }: { url: string; onGo: (address: string) => void }) {
  // The address is only the first value: useState reads it once, so a later change of the prop
  // does not reach the field.
  const [text, setText] = useState(url);
  const [hasError, setHasError] = useState(false);
  const submit = () => {
    const address = BrowserUrl.normalize(text);
    if (address) {
      // The href of the parsed address goes on, not the text as it was typed.
      onGo(address.href);
    } else {
      setHasError(true);
    }
  };
  // Selecting the text on focus lets the first key replace the old address as a whole instead of
  // adding to it.
  return (
    <div className={styles.sheet}>
      <h2 className={styles.title}>{BrowserMessages.goToAddress}</h2>
      <BrowserTextField
        value={text}
        hint={BrowserMessages.addressHint}
        kind="address"
        hasError={hasError}
        autoFocus
        viewKey="browser_goto_url"
        onFocus={({ target }) => target.select()}
        onChanged={(typed) => {
          setText(typed);
          setHasError(false);
        }}
        onSubmitted={submit}
      />
      <GlassButton label={BrowserMessages.go} expand viewKey="browser_goto_go" onPressed={submit} />
    </div>
  );
}

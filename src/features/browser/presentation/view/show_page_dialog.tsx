/*
 * Shows what a web page wants to say or ask as an alert of the app, and gives the page its answer.
 * showPageDialog opens the alert on the router, and its promise takes the value with which
 * PageDialog closes the route. OK closes it with the typed text for a prompt and with true for
 * other kinds; all other ways out close it without a value.
 */
import { useEffect, useState } from 'react';
import { AppAlert, type AppAlertAction } from '#/design_system/alerts/app_alert';
import { AppAlertTextField } from '#/design_system/alerts/app_alert_text_field';
import { showAppAlert } from '#/design_system/alerts/show_app_alert';
import { BrowserMessages } from '#/l10n/browser_messages';
import type { WebDialog, WebDialogAnswer } from '#/platform/web_views/web_views';
import type { Router } from '#/toolkit/navigation/router';
import { useRoute } from '#/toolkit/navigation/use_route';
import styles from './page_dialog.module.css';

interface PageDialogProps {
  /** Whose page asks. */
  readonly site: string;
  readonly dialog: WebDialog;
  /** The way out, for a page that asks again and again. */
  readonly onCloseTab?: () => void;
}

export function showPageDialog(router: Router, props: PageDialogProps): Promise<WebDialogAnswer> {
  return showAppAlert<string | true>(router, () => <PageDialog {...props} />, {
    label: BrowserMessages.pageSays(props.site),
    barrierDismissible: false,
  });
}

export function PageDialog({ site, dialog, onCloseTab }: PageDialogProps) {
  const { kind, message, defaultText, ended } = dialog;
  const route = useRoute<string | true>();
  // Starts with the page's own default, so OK without any typing answers with that default.
  const [text, setText] = useState(defaultText);
  useEffect(() => {
    // The dialog can end without the user; then it closes here without a value.
    void ended.then(() => route.close());
  }, [ended, route]);
  // A prompt whose field was emptied answers with '' and not with true, so the page can tell it
  // from a cancelled one.
  const accept = () => route.close(kind === 'prompt' ? text : true);
  const actions: AppAlertAction[] = [
    { label: BrowserMessages.ok, style: 'preferred', viewKey: 'page_dialog_ok', onPressed: accept },
  ];
  // An alert has nothing to refuse. Each unshift goes to the front, so the full order is close
  // tab, cancel, OK.
  if (kind !== 'alert') {
    actions.unshift({
      label: BrowserMessages.cancel,
      style: 'neutral',
      viewKey: 'page_dialog_cancel',
      onPressed: () => route.close(),
    });
  }
  if (onCloseTab) {
    actions.unshift({
      label: BrowserMessages.closeTab,
      style: 'destructive',
      viewKey: 'page_dialog_close_tab',
      onPressed: () => {
        // The dialog closes without an answer first, and only then does its tab go.
        route.close();
        onCloseTab();
      },
    });
  }
  return (
    <AppAlert
      title={BrowserMessages.pageSays(site)}
      content={
        <>
          <p className={styles.message} dir="auto">
            {message}
          </p>
          {kind === 'prompt' && (
            <AppAlertTextField
              value={text}
              hint=""
              semanticLabel={BrowserMessages.pageSays(site)}
              autofocus
              onChanged={setText}
              onSubmitted={accept}
            />
          )}
        </>
      }
      actions={actions}
    />
  );
}

import type { Router } from '#/toolkit/navigation/router';
import { AppAlert } from './app_alert';
import { showAppAlert } from './show_app_alert';

export interface AppConfirmOptions {
  readonly title?: string;
  readonly message: string;
  readonly confirmLabel: string;
  readonly cancelLabel: string;
  /** The confirm button is red, and a tap outside doesn't close the question. */
  readonly destructive?: boolean;
  /** Gives the accent to the cancel button. */
  readonly cancelPreferred?: boolean;
  readonly cancelKey?: string;
  readonly confirmKey?: string;
}

/** Asks a question. Only the confirm button answers true; however else the alert closes, the answer is false. */
export async function showAppConfirm(router: Router, options: AppConfirmOptions): Promise<boolean> {
  const { title, message, destructive = false, cancelPreferred = false } = options;
  const unlessDestructive = cancelPreferred ? 'neutral' : 'preferred';
  const isConfirmed = await showAppAlert<boolean>(
    router,
    (route) => (
      <AppAlert
        title={title}
        message={message}
        actions={[
          {
            label: options.cancelLabel,
            style: cancelPreferred ? 'preferred' : 'neutral',
            viewKey: options.cancelKey,
            onPressed: () => route.close(false),
          },
          {
            label: options.confirmLabel,
            style: destructive ? 'destructive' : unlessDestructive,
            viewKey: options.confirmKey,
            onPressed: () => route.close(true),
          },
        ]}
      />
    ),
    { label: title ?? message, barrierDismissible: !destructive },
  );
  return isConfirmed ?? false;
}

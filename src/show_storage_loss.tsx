/*
 * Shows a storage loss as an alert with one button and hands on the promise of `showAppAlert`. The
 * title serves as the label of the route too, and the barrier doesn't dismiss it.
 */
import type { StorageLoss } from './core/storage/storage_losses';
import { AppAlert } from './design_system/alerts/app_alert';
import { showAppAlert } from './design_system/alerts/show_app_alert';
import { StorageMessages } from './l10n/storage_messages';
import type { Router } from './toolkit/navigation/router';

/** Answers whether the user has read it: null when a page took its place. */
export function showStorageLoss(router: Router, { title, message }: StorageLoss): Promise<true | null> {
  return showAppAlert<true>(
    router,
    (route) => (
      <AppAlert
        title={title}
        message={message}
        viewKey="storage_loss"
        actions={[
          {
            label: StorageMessages.lossRead,
            style: 'preferred',
            viewKey: 'storage_loss_read',
            // The value given to `close` is the `true` that the caller waits for.
            onPressed: () => route.close(true),
          },
        ]}
      />
    ),
    { label: title, barrierDismissible: false },
  );
}

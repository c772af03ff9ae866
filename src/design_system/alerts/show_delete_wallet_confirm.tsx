/*
 * Puts the deletion dialog on a route of its own and turns the way it closes into a boolean. A tap
 * outside is switched off, so it can't discard a half-typed word.
 */
import { DeleteWalletMessages } from '#/l10n/delete_wallet_messages';
import type { Router } from '#/toolkit/navigation/router';
import { type DeletedWallet, DeleteWalletConfirmDialog } from './delete_wallet_confirm_dialog';
import { showAppAlert } from './show_app_alert';

/** True only when the user typed the word and confirmed. */
export async function showDeleteWalletConfirm(router: Router, wallet: DeletedWallet): Promise<boolean> {
  const isConfirmed = await showAppAlert<boolean>(
    router,
    (route) => <DeleteWalletConfirmDialog {...wallet} onClosed={(result) => route.close(result)} />,
    { label: DeleteWalletMessages.title, barrierDismissible: false },
  );
  // Null arrives when the route closes without a choice, such as by system back, and counts as a
  // refusal.
  return isConfirmed ?? false;
}

/*
 * Shows an overlay with a message as long as the session's `deletingWalletId` isn't null, and
 * renders nothing otherwise. The selector reduces the id to a boolean, because which wallet is
 * being deleted makes no difference here.
 */
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { SwitchingOverlay } from '#/design_system/views/switching_overlay';
import { UnlockMessages } from '#/l10n/unlock_messages';
import { useListenable } from '#/toolkit/use_listenable';

/** Lies above every page while a wallet is being deleted. */
export function DeletingWalletOverlay({ session }: { session: WalletSessionManager }) {
  const isDeleting = useListenable(session, ({ deletingWalletId }) => deletingWalletId !== null);
  return (
    isDeleting && (
      <SwitchingOverlay message={UnlockMessages.deletingWallet} viewKey="deleting_wallet_overlay" />
    )
  );
}

import { decoysLostWithLastWallet } from '#/core/profile/decoys_lost_with_last_wallet';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { needsScanInterrupt } from '#/core/wallet/needs_scan_interrupt';
import { showDeleteWalletConfirm } from '#/design_system/alerts/show_delete_wallet_confirm';
import type { Router } from '#/toolkit/navigation/router';

/** True once the user, told what goes with the wallet, has typed the word for it. False if `asker` closes before. */
export async function confirmWalletDeletion(
  wallet: { readonly id: string; readonly name: string },
  asker: { readonly isClosed: boolean },
  session: WalletSessionManager,
  router: Router,
): Promise<boolean> {
  const top = router.routes.at(-1);
  const decoyCount = await decoysLostWithLastWallet();
  // A second tap meanwhile asks nothing.
  if (asker.isClosed || top !== router.routes.at(-1)) {
    return false;
  }
  const recovering = session.walletId === wallet.id && needsScanInterrupt(session.wallet);
  return (
    (await showDeleteWalletConfirm(router, { name: wallet.name, decoyCount, recovering })) && !asker.isClosed
  );
}

/*
 * Gathers what the confirmation has to warn of, asks the user, and passes the deletion to the
 * settings bloc as an event.
 */
import { decoysLostWithLastWallet } from '#/core/profile/decoys_lost_with_last_wallet';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { needsScanInterrupt } from '#/core/wallet/needs_scan_interrupt';
import { showDeleteWalletConfirm } from '#/design_system/alerts/show_delete_wallet_confirm';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import type { SettingsBloc } from './settings_bloc';
import { SettingsWalletDeleteRequested } from './settings_event';

/** Deletes the wallet of these settings, once the user has typed the word for it. */
export async function deleteOpenWallet(router: Router, settings: SettingsBloc): Promise<void> {
  const decoyCount = await decoysLostWithLastWallet();
  // The settings can be closed while the decoys are counted, and then nothing may be asked any
  // more.
  if (settings.isClosed) {
    return;
  }
  const recovering = needsScanInterrupt(sl.get(walletSessionManagerToken).wallet);
  if (await showDeleteWalletConfirm(router, { decoyCount, recovering })) {
    // The function ends once the event is added, and doesn't wait for the deletion.
    settings.add(new SettingsWalletDeleteRequested());
  }
}

import type { WalletSessionManager } from '../../session/wallet_session_manager';
import { AppLogger } from '../../utils/logger';
import type { WalletSwitches } from '../switch/wallet_switches';

/** What was open before other work needed its engine. */
export interface OpenBefore {
  readonly walletId: string | null;
  readonly lockToken: number;
}

/** Opens it again, unless the app locked or a wallet is open by now. `who` begins the log lines. */
export async function reopenWallet(
  session: WalletSessionManager,
  switches: WalletSwitches,
  { walletId, lockToken }: OpenBefore,
  who: string,
): Promise<void> {
  if (walletId === null || session.walletId === walletId) {
    return;
  }
  if (lockToken !== session.lockGeneration) {
    AppLogger.i(`${who}: the app locked meanwhile; leaving "${walletId}" for the unlock to open.`);
    return;
  }
  if (session.walletId !== null) {
    AppLogger.w(`${who}: "${session.walletId}" is open now; leaving it rather than reopening "${walletId}".`);
    return;
  }
  const result = await switches.queue({ walletId, lockToken, requirePin: false });
  if (result.ok) {
    AppLogger.i(`${who}: reopened "${walletId}".`);
  } else {
    AppLogger.e(`${who}: could not reopen "${walletId}" afterwards: ${result.failure.message}`);
  }
}

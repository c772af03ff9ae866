import { AppLogger } from '../../utils/logger';
import type { WalletServices } from '../wallet_services';

interface CloseOptions {
  /** Another wallet is to open now, so a long scan is cut short. Default: false. */
  readonly forSwitch?: boolean;
}

/** Ends the session and waits until no wallet that it let go of is still closing. */
export async function closeActiveSession(
  { session, engineIdle }: Pick<WalletServices, 'session' | 'engineIdle'>,
  { forSwitch = false }: CloseOptions = {},
): Promise<void> {
  const { wallet } = session;
  if (wallet && forSwitch) {
    session.clearForSwitch();
  } else if (wallet) {
    session.clear();
  }
  await session.pendingCloses;
  if (wallet) {
    await engineIdle();
    AppLogger.i(`Onboarding: closed the previous ${wallet.coin.name} wallet before switching wallets.`);
  }
}

import { token } from '#/toolkit/locator';
import type { BroadcastStream } from '#/toolkit/stream';

/** A wallet that screens showed already did not open after all. */
export interface FailedWalletSwitch {
  readonly walletId: string;
  /** The failure as a sentence for the user. */
  readonly message: string;
}

/** Whoever switches wallets in the background tells here; the app's shell shows it. */
export const failedWalletSwitchesToken = token<BroadcastStream<FailedWalletSwitch>>('FailedWalletSwitches');

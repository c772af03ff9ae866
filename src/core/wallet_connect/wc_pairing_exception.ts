/*
 * Carries why a pairing failed as a key of the `failures` messages, so a reason without a message
 * doesn't compile.
 */
import type { WalletConnectMessages } from '#/l10n/wallet_connect_messages';

export type WcPairingFailure = keyof typeof WalletConnectMessages.failures;

/** A web app could not be connected. */
export class WcPairingException extends Error {
  override readonly name = 'WcPairingException';

  constructor(readonly failure: WcPairingFailure) {
    super(`WcPairingException(${failure})`);
  }
}

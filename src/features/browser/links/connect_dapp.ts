import type { WcPairingUri } from '#/core/wallet_connect/wc_pairing_uri';
import { WalletConnectMessages } from '#/l10n/wallet_connect_messages';
import type { SnackBars } from '#/toolkit/overlays/snack_bars';
import type { WcPairing } from './wc_pairing';
import { WcPairingException } from './wc_pairing_exception';

const longestMs = 60_000;

export interface ConnectParts {
  readonly service: WcPairing;
  readonly snackBars: SnackBars;
}

/** Connects a web app that runs elsewhere, and says what becomes of it. */
export async function connectDapp(
  { service, snackBars }: ConnectParts,
  uri: WcPairingUri,
  { byLink = false } = {},
): Promise<void> {
  const endNotice = snackBars.replace(WalletConnectMessages.connecting, { durationMs: longestMs });
  try {
    await service.pair(uri, { byLink });
  } catch (error) {
    if (!(error instanceof WcPairingException)) {
      throw error;
    }
    // A second tap on the link: the first one is being answered.
    const isSecondTap = byLink && error.failure === 'alreadyUsed' && service.pairingInUse(uri.topic);
    if (!isSecondTap) {
      snackBars.show(WalletConnectMessages.failures[error.failure]);
    }
  } finally {
    endNotice();
  }
}

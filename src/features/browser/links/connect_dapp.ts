import {
  type WalletConnectService,
  walletConnectServiceToken,
} from '#/core/wallet_connect/wallet_connect_service';
import { WcPairingException } from '#/core/wallet_connect/wc_pairing_exception';
import type { WcPairingUri } from '#/core/wallet_connect/wc_pairing_uri';
import { WalletConnectMessages } from '#/l10n/wallet_connect_messages';
import { sl } from '#/toolkit/locator';
import type { SnackBars } from '#/toolkit/overlays/snack_bars';

const longestMs = 60_000;

export interface ConnectParts {
  /** The app's own, unless another is given. */
  readonly service?: Pick<WalletConnectService, 'pair' | 'pairingInUse'>;
  readonly snackBars: SnackBars;
}

/** Connects a web app that runs elsewhere, and says what becomes of it. */
export async function connectDapp(
  { service = sl.get(walletConnectServiceToken), snackBars }: ConnectParts,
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

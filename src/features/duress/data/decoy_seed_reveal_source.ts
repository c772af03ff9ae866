/*
 * Hands a decoy's key material to the seed reveal, and lets failures out as a `WalletException`.
 */
import { WalletException } from '#/core/error/exceptions';
import type { SeedRevealSource } from '#/core/seed_access/seed_reveal_source';
import { WalletSecrets } from '#/core/seed_access/wallet_secrets';
import { WalletMessages } from '#/l10n/wallet_messages';
import type { DuressService } from '../domain/duress_service';
import { logDuressFailure } from '../domain/log_duress_failure';

/** Reveals decoys of the loaded profile. */
export class DecoySeedRevealSource implements SeedRevealSource {
  readonly #duress: Pick<DuressService, 'decoyKeyMaterial'>;

  constructor(duress: Pick<DuressService, 'decoyKeyMaterial'>) {
    this.#duress = duress;
  }

  async fetch(walletId: string): Promise<WalletSecrets> {
    try {
      // The `await` has to stay inside the `try`, or a rejection would pass the `catch` by.
      return WalletSecrets.available(await this.#duress.decoyKeyMaterial(walletId));
    } catch (error) {
      // Passed on as it is and not logged. Other errors are logged, then replaced by the general
      // message that the wallet was not opened.
      if (error instanceof WalletException) {
        throw error;
      }
      logDuressFailure('recovery phrase not read', error);
      throw new WalletException(WalletMessages.notOpened);
    }
  }
}

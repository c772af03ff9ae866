/*
 * Reads the key material of the wallet that is open in the session and wraps it for the seed view.
 * For a decoy, the restore height is replaced on the way by one worked out from its record; the
 * rest of the material stays as it is.
 */
import { WalletException } from '../error/exceptions';
import type { WalletRecord } from '../registry/wallet_record';
import type { WalletSessionManager } from '../session/wallet_session_manager';
import { AppLogger } from '../utils/logger';
import { readKeyMaterial } from '../wallet/read_key_material';
import { heightOfDecoy } from '../wallet_data/height_of_decoy';
import type { SeedRevealSource } from './seed_reveal_source';
import { WalletSecrets } from './wallet_secrets';

/** Reveals the open wallet, whatever id it is asked for. */
export class SessionSeedRevealSource implements SeedRevealSource {
  readonly #session: WalletSessionManager;
  readonly #decoy: (walletId: string | null) => WalletRecord | null;

  /** `decoy` gives the record of a wallet that is one. */
  constructor(session: WalletSessionManager, decoy: (walletId: string | null) => WalletRecord | null) {
    this.#session = session;
    this.#decoy = decoy;
  }

  async fetch(): Promise<WalletSecrets> {
    // Wallet and id are taken together before the first await, so the decoy record belongs to the
    // wallet whose keys are read even if the session changes meanwhile.
    const { wallet, walletId } = this.#session;
    // The text is technical. The repository catches the exception and shows its general sentence
    // instead.
    if (!wallet) {
      throw new WalletException('No on-device engine for the active session');
    }
    const decoy = this.#decoy(walletId);
    const material = await readKeyMaterial(wallet, 'Seed reveal');
    AppLogger.i('Seed reveal: key material read.');
    return WalletSecrets.available(
      decoy ? material.copyWith({ restoreHeight: heightOfDecoy(decoy, material.restoreHeight) }) : material,
    );
  }
}

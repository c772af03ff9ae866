import { WalletException } from '../error/exceptions';
import type { WalletSessionManager } from '../session/wallet_session_manager';
import { AppLogger } from '../utils/logger';
import { readKeyMaterial } from '../wallet/read_key_material';
import type { SeedRevealSource } from './seed_reveal_source';
import { WalletSecrets } from './wallet_secrets';

/** Reveals the open wallet, whatever id it is asked for. */
export class SessionSeedRevealSource implements SeedRevealSource {
  readonly #session: WalletSessionManager;

  constructor(session: WalletSessionManager) {
    this.#session = session;
  }

  async fetch(): Promise<WalletSecrets> {
    const { wallet } = this.#session;
    if (!wallet) {
      throw new WalletException('No on-device engine for the active session');
    }
    const material = await readKeyMaterial(wallet, 'Seed reveal');
    AppLogger.i('Seed reveal: key material read.');
    return WalletSecrets.available(material);
  }
}

import type { WalletRegistry } from '../../registry/wallet_registry';
import type { WalletIdentity, WalletIdentityMap } from '../seeds/wallet_identity_map';

export const walletNotHere = 'wallet not on this device';

/**
 * Finds the wallets of this device that a backup speaks of. One that is removed while a backup is under way takes its data
 * along: without this look at the list, all of that would count as deleted, on the user's other devices too.
 */
export class PresentWallets {
  readonly #registry: Pick<WalletRegistry, 'byId'>;

  constructor(registry: Pick<WalletRegistry, 'byId'>) {
    this.#registry = registry;
  }

  find(fingerprint: string, { byFingerprint }: WalletIdentityMap): WalletIdentity | null {
    const identity = byFingerprint.get(fingerprint);
    return identity && this.#registry.byId(identity.localId) ? identity : null;
  }
}

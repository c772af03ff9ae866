import type { WalletIdentityMap } from '../seeds/wallet_identity_map';

/** For one reading of the stores: which wallets there are, and what had to be left out. */
export class CollectContext {
  /** Their ids on this device. What is kept about them comes into the backup once their phrase was captured. */
  readonly walletsWithoutFingerprint = new Set<string>();
  /** Sections whose store is damaged. Nobody knows what is in there, so nothing was deleted. */
  readonly damaged = new Set<string>();
  readonly #refused = new Map<string, ReadonlySet<string>>();

  constructor(readonly identities: WalletIdentityMap) {}

  /** The ids of what the store holds and the section can't. It stays in the backup as it is there. */
  refusedIn(section: string): ReadonlySet<string> {
    return this.#refused.get(section) ?? new Set();
  }

  noteRefused(section: string, ids: ReadonlySet<string>): void {
    this.#refused.set(section, ids);
  }
}

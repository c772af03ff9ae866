/*
 * Backs up settings that exist once per wallet, keyed by fingerprint so that they fit the same
 * wallet under another local id. `held` builds the records from the identity map, and `write` and
 * `delete` go the other way: they look up the wallet now present and pass its local id to the
 * subclass. A record for an absent wallet is refused and doesn't count as ours.
 */
import type { JsonObject } from '../../utils/json_object';
import type { BackupRecord } from '../format/records/backup_record';
import type { LiveRecord, RecordData } from '../format/records/record_set';
import type { WalletIdentity, WalletIdentityMap } from '../seeds/wallet_identity_map';
import type { CollectContext } from './collect_context';
import { InstantStoreCollector } from './instant_store_collector';
import { type PresentWallets, walletNotHere } from './present_wallets';

/** For what the app keeps once for each wallet. The record's id is the wallet's fingerprint. */
export abstract class WalletSettingsCollector extends InstantStoreCollector {
  readonly #wallets: PresentWallets;

  constructor(wallets: PresentWallets) {
    super();
    this.#wallets = wallets;
  }

  /** The record's data but for the wallet. Null: there is nothing to back up. */
  protected abstract settingsOf(wallet: WalletIdentity): JsonObject | null;
  /**
   * `settings` is the record's whole data, so it still contains the `wallet` that `held` put in.
   */
  protected abstract store(walletId: string, settings: JsonObject): Promise<unknown>;
  protected abstract clear(walletId: string): Promise<unknown>;

  /**
   * Goes through the wallets by fingerprint, so several with one phrase give a single record,
   * taken from the one that the map holds.
   */
  protected held({ identities }: CollectContext): RecordData {
    const records = new Map<string, JsonObject>();
    for (const identity of identities.byFingerprint.values()) {
      const settings = this.settingsOf(identity);
      if (settings) {
        records.set(identity.fingerprint, { wallet: identity.fingerprint, ...settings });
      }
    }
    return records;
  }

  protected override refusal({ id }: LiveRecord, _: RecordData, identities: WalletIdentityMap) {
    return this.#wallets.find(id, identities) ? null : walletNotHere;
  }

  protected override isOurs({ id }: BackupRecord, identities: WalletIdentityMap): boolean {
    return this.#wallets.find(id, identities) !== null;
  }

  protected async write({ data, id }: LiveRecord, identities: WalletIdentityMap): Promise<void> {
    await this.#atWallet(id, identities, (walletId) => this.store(walletId, data));
  }

  protected async delete(id: string, identities: WalletIdentityMap): Promise<void> {
    await this.#atWallet(id, identities, (walletId) => this.clear(walletId));
  }

  /**
   * Does nothing, without an error, when the wallet isn't found. The lookup happens for each
   * record, just before the store is touched.
   */
  async #atWallet(
    fingerprint: string,
    identities: WalletIdentityMap,
    act: (walletId: string) => Promise<unknown>,
  ): Promise<void> {
    const wallet = this.#wallets.find(fingerprint, identities);
    if (wallet) {
      await act(wallet.localId);
    }
  }
}

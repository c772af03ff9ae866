import { ChangeNotifier } from '#/toolkit/change_notifier';
import type { CoinType } from '../coins/coin_type';
import type { AppPreferences } from '../preferences/stored_keys';
import type { ProfileBound } from '../profile_bound/profile_bound';
import { boundServiceToken } from '../profile_bound/profile_manifest';
import type { WalletRegistry } from './wallet_registry';

const activeIdKey = 'active_wallet_id';
const previousIdKey = 'previous_active_wallet_id';
/** From the time when each coin had one wallet: the name of the active coin. */
const legacyCoinKey = 'active_coin';

/** Which wallet the profile opens next. */
export class ActiveWalletStore extends ChangeNotifier implements ProfileBound {
  readonly #preferences: AppPreferences;
  readonly #registry: WalletRegistry;
  #activeWalletId: string | null;
  /** The id counts for this run only: another one is stored. */
  #isForSession = false;

  constructor(preferences: AppPreferences, registry: WalletRegistry) {
    super();
    this.#preferences = preferences;
    this.#registry = registry;
    this.#activeWalletId = this.#resolve();
  }

  async resetForProfile(): Promise<void> {
    this.#isForSession = false;
    this.#activeWalletId = this.#resolve();
  }

  get activeWalletId(): string | null {
    return this.#activeWalletId;
  }

  get currentCoin(): CoinType | null {
    return this.#recordOf(this.#activeWalletId)?.coin ?? null;
  }

  async write(id: string): Promise<void> {
    const previous = this.#isForSession ? this.#preferences.getString(activeIdKey) : this.#activeWalletId;
    this.#isForSession = false;
    this.#activeWalletId = id;
    this.notifyListeners();
    // Both begin at once: after a wait the preferences may be those of another profile.
    await Promise.all([
      this.#preferences.setString(activeIdKey, id),
      previous !== null && previous !== id && this.#preferences.setString(previousIdKey, previous),
    ]);
  }

  writeForSession(id: string): void {
    this.#isForSession = true;
    this.#activeWalletId = id;
    this.notifyListeners();
  }

  async clear(): Promise<void> {
    const wasForSession = this.#isForSession;
    this.#isForSession = false;
    this.#activeWalletId = null;
    this.notifyListeners();
    if (!wasForSession) {
      await this.#preferences.remove(activeIdKey);
    }
  }

  /** The active id, chosen anew when it was for this run only or its wallet has gone. */
  reconcile(): string | null {
    if (this.#isForSession || !this.#recordOf(this.#activeWalletId)) {
      this.#isForSession = false;
      this.#activeWalletId = this.#resolve();
    }
    return this.#activeWalletId;
  }

  #resolve(): string | null {
    const stored = this.#preferences.getString(activeIdKey);
    const legacyCoin = stored === null ? this.#preferences.getString(legacyCoinKey) : null;
    const record =
      this.#recordOf(stored) ??
      this.#recordOf(this.#preferences.getString(previousIdKey)) ??
      this.#recordOf(legacyCoin && `primary_${legacyCoin}`) ??
      this.#registry.all[0];
    return record?.id ?? null;
  }

  #recordOf(id: string | null) {
    return id === null ? null : this.#registry.byId(id);
  }
}

export const activeWalletStoreToken = boundServiceToken<ActiveWalletStore>('ActiveWalletStore');

import { hideAliasNames } from '#/core/aliases/hide_alias_names';
import { AppDatabase } from '#/core/database/app_database';
import type { ActiveProfile } from '#/core/profile/active_profile';
import type { ProfileId } from '#/core/profile/profile_id';
import type { ProfileIndexStore } from '#/core/profile/profile_index_store';
import type { ProfilePaths } from '#/core/profile/profile_paths';
import type { ProfilePreferences } from '#/core/profile/profile_preferences';
import { ActiveWalletStore } from '#/core/registry/active_wallet_store';
import { WalletDataPurger } from '#/core/registry/wallet_data_purger';
import { WalletRegistry } from '#/core/registry/wallet_registry';
import type { Databases } from '#/platform/databases/databases';

interface ProfileStoresParts {
  readonly activeProfile: ActiveProfile;
  readonly indexStore: ProfileIndexStore;
  readonly preferences: ProfilePreferences;
  readonly paths: ProfilePaths;
  readonly databases: Databases;
  /** Those of the loaded profile, which follow each change. */
  readonly loaded: {
    readonly registry: () => WalletRegistry;
    readonly activeWallet: () => ActiveWalletStore;
    readonly database: () => AppDatabase;
  };
}

/**
 * What is kept for each profile, loaded or not. Get a store right before you use it: during a wait the profile may be
 * loaded, and then its stores in use would write over what another one has written.
 */
export class ProfileStores {
  readonly #parts: ProfileStoresParts;

  constructor(parts: ProfileStoresParts) {
    this.#parts = parts;
  }

  preferences(id: ProfileId): ProfilePreferences {
    return this.#parts.preferences.view(id);
  }

  registry(id: ProfileId): WalletRegistry {
    return this.#isLoaded(id) ? this.#parts.loaded.registry() : new WalletRegistry(this.preferences(id));
  }

  activeWallet(id: ProfileId): ActiveWalletStore {
    return this.#isLoaded(id)
      ? this.#parts.loaded.activeWallet()
      : new ActiveWalletStore(this.preferences(id), this.registry(id));
  }

  /** For a list that has got decoys, before any PIN opens it. */
  hideAliasNames(): Promise<void> {
    return hideAliasNames({ ...this.#parts, registryOf: (id) => this.registry(id) });
  }

  /** Forgets what the app has learned about a wallet of the profile. */
  async purgeWallet(id: ProfileId, walletId: string): Promise<void> {
    const { databases, loaded, paths } = this.#parts;
    if (this.#isLoaded(id)) {
      await new WalletDataPurger(this.preferences(id), loaded.database()).purge(walletId);
      return;
    }
    const database = new AppDatabase(databases, () => paths.databaseFileFor(id));
    await new WalletDataPurger(this.preferences(id), database).purge(walletId);
    await database.close();
  }

  #isLoaded(id: ProfileId): boolean {
    return id === this.#parts.activeProfile.id;
  }
}

import { token } from '#/toolkit/locator';
import type { AppPreferences } from '../preferences/stored_keys';
import { errorType } from '../utils/error_type';
import { isJsonObject } from '../utils/json_object';
import { AppLogger } from '../utils/logger';

/** By the site's origin, then by the wallet's address: what the site may do. */
export type DappGrants = ReadonlyMap<string, ReadonlyMap<string, readonly string[]>>;

interface DappPermissionStoreParts {
  readonly preferences: AppPreferences;
  readonly key:
    | 'companion_permissions_v1'
    | 'eth_dapp_permissions_v1'
    | 'solana_dapp_permissions_v1'
    | 'tron_dapp_permissions_v1';
  readonly allowed: ReadonlySet<string>;
}

/** Which sites may ask which wallets for what. There is one of these for each chain. */
export class DappPermissionStore {
  readonly #parts: DappPermissionStoreParts;

  constructor(parts: DappPermissionStoreParts) {
    this.#parts = parts;
  }

  get all(): DappGrants {
    return this.#read();
  }

  /** In the order in which they were granted. */
  grantsFor(origin: string, address: string): readonly string[] {
    return this.#read().get(origin)?.get(address) ?? [];
  }

  grant(origin: string, address: string, permissions: readonly string[]): Promise<void> {
    const grants = this.#read();
    const wallets = grants.get(origin) ?? new Map<string, readonly string[]>();
    const known = permissions.filter((permission) => this.#parts.allowed.has(permission));
    wallets.set(address, [...new Set([...(wallets.get(address) ?? []), ...known])]);
    return this.#write(grants.set(origin, wallets));
  }

  /** Rejects when it can't be written down. The site is still let in then, so that the person can try again. */
  async revoke(origin: string, address: string): Promise<void> {
    const grants = this.#read();
    const wallets = grants.get(origin);
    if (!wallets) {
      return;
    }
    const permissions = wallets.get(address) ?? [];
    wallets.delete(address);
    if (wallets.size === 0) {
      grants.delete(origin);
    }
    try {
      await this.#write(grants);
    } catch (error) {
      // Preferences show what they couldn't keep, and the next start would let the site in again without a word.
      await this.grant(origin, address, permissions).catch((trouble) =>
        AppLogger.w(`A site stays connected: ${trouble}`),
      );
      throw error;
    }
  }

  /** No site knows the wallet any more. Some chains write an address in more than one way. */
  async forget(address: string): Promise<void> {
    for (const [origin, wallets] of this.all) {
      for (const known of wallets.keys()) {
        if (known.toLowerCase() === address.toLowerCase()) {
          await this.revoke(origin, known);
        }
      }
    }
  }

  #read(): Map<string, Map<string, readonly string[]>> {
    const { allowed, key, preferences } = this.#parts;
    const text = preferences.getString(key);
    let json: unknown = null;
    try {
      json = text ? JSON.parse(text) : null;
    } catch {
      AppLogger.w(`dApp permission store (${key}) unreadable; treating as empty`);
    }
    const grants = new Map<string, Map<string, readonly string[]>>();
    for (const [origin, wallets] of entriesOf(json)) {
      const lists = entriesOf(wallets).flatMap(([address, names]): [string, readonly string[]][] =>
        Array.isArray(names) ? [[address, names.filter((name) => allowed.has(name))]] : [],
      );
      if (lists.length > 0) {
        grants.set(origin, new Map(lists));
      }
    }
    return grants;
  }

  #write(grants: DappGrants): Promise<void> {
    const json = Object.fromEntries(
      [...grants].map(([origin, wallets]) => [origin, Object.fromEntries(wallets)]),
    );
    return this.#parts.preferences.setString(this.#parts.key, JSON.stringify(json));
  }
}

function entriesOf(json: unknown): [string, unknown][] {
  return isJsonObject(json) ? Object.entries(json) : [];
}

/** What Zano's web apps may ask for. */
export const companionPermissions = ['general', 'balance', 'history'] as const;

export type CompanionPermission = (typeof companionPermissions)[number];

export class CompanionPermissionStore extends DappPermissionStore {
  constructor(preferences: AppPreferences) {
    super({ preferences, key: 'companion_permissions_v1', allowed: new Set(companionPermissions) });
  }
}

export const companionPermissionStoreToken = token<CompanionPermissionStore>('CompanionPermissionStore');

/** On the other chains a site knows the wallet or doesn't; each payment and each signature is asked for. */
export class EthPermissionStore extends DappPermissionStore {
  constructor(preferences: AppPreferences) {
    super({ preferences, key: 'eth_dapp_permissions_v1', allowed: new Set(['eth_accounts']) });
  }
}

export class SolanaPermissionStore extends DappPermissionStore {
  constructor(preferences: AppPreferences) {
    super({ preferences, key: 'solana_dapp_permissions_v1', allowed: new Set(['solana_accounts']) });
  }
}

export class TronPermissionStore extends DappPermissionStore {
  constructor(preferences: AppPreferences) {
    super({ preferences, key: 'tron_dapp_permissions_v1', allowed: new Set(['tron_accounts']) });
  }
}

export const ethPermissionStoreToken = token<EthPermissionStore>('EthPermissionStore');
export const solanaPermissionStoreToken = token<SolanaPermissionStore>('SolanaPermissionStore');
export const tronPermissionStoreToken = token<TronPermissionStore>('TronPermissionStore');

/** Of a wallet that is deleted. Never fails: its money has gone from here, whoever still knows its address. */
export async function forgetGrants(preferences: AppPreferences, address: string | null): Promise<void> {
  const stores = [CompanionPermissionStore, EthPermissionStore, SolanaPermissionStore, TronPermissionStore];
  for (const forget of [
    ...stores.map((Store) => () => new Store(preferences).forget(address ?? '')),
    // How much was paid, by whichever wallet. It is needed for a few minutes only.
    () => preferences.remove('solana_signed_for_pages_v1'),
  ]) {
    try {
      await forget();
    } catch (error) {
      AppLogger.w(`What sites had to do with a deleted wallet is still noted (${errorType(error)}).`);
    }
  }
}

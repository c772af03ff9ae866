import { normalizeAlias } from '../address/alias_format';
import type { AppPreferences, StoredKey } from '../preferences/stored_keys';
import { isJsonObject } from '../utils/json_object';
import { parseJsonOrNull } from '../utils/parse_json_or_null';

const ownedPrefix = 'owned_alias_';

/** Aliases to the times when their registrations were asked for, in milliseconds. */
export type PendingRegistrations = ReadonlyMap<string, number>;

/**
 * What the app remembers of the wallets' aliases. A write shows in reads at once, so that several can begin before the
 * first has ended.
 */
export class OwnedAliases {
  readonly #preferences: AppPreferences;

  constructor(preferences: AppPreferences) {
    this.#preferences = preferences;
  }

  /** In order. `owner` is a wallet's id; once it was the wallet's address. */
  of(owner: string): readonly string[] {
    const stored = this.#preferences.getString(ownedKey(owner)) ?? '';
    return stored.split(',').map(normalizeAlias).filter(Boolean);
  }

  /** Those of all owners. */
  get all(): readonly string[] {
    const owners = [...this.#preferences.getKeys()].filter((key) => key.startsWith(ownedPrefix));
    return owners.flatMap((key) => this.of(key.slice(ownedPrefix.length)));
  }

  write(owner: string, aliases: readonly string[]): Promise<void> {
    return this.#write(ownedKey(owner), aliases.join(','));
  }

  pendingOf(walletId: string): PendingRegistrations {
    const stored = this.#preferences.getString(pendingKey(walletId));
    const times = parseJsonOrNull(stored ?? '');
    const isTime = (entry: [string, unknown]): entry is [string, number] => Number.isInteger(entry[1]);
    return new Map(isJsonObject(times) ? Object.entries(times).filter(isTime) : []);
  }

  writePending(walletId: string, pending: PendingRegistrations): Promise<void> {
    const times = pending.size > 0 ? JSON.stringify(Object.fromEntries(pending)) : '';
    return this.#write(pendingKey(walletId), times);
  }

  #write(key: StoredKey, text: string): Promise<void> {
    return text === '' ? this.#preferences.remove(key) : this.#preferences.setString(key, text);
  }
}

function ownedKey(owner: string): StoredKey {
  return `${ownedPrefix}${owner}`;
}

function pendingKey(walletId: string): StoredKey {
  return `alias_pending_registration_${walletId}`;
}

import type { DeviceClock } from '#/platform/clock/device_clock';
import { token } from '#/toolkit/locator';
import type { AssetBalance } from '../assets/asset_balance';
import type { AppPreferences, StoredKey, WalletKeyPrefix } from '../preferences/stored_keys';
import { jsonList } from '../utils/json_list';
import { JsonRecord } from '../utils/json_record';
import { AppLogger } from '../utils/logger';
import { parseJson } from '../utils/parse_json';
import { transferFromJson, transferToJson } from '../wallet/transfer_json';
import type { WalletTransfer } from '../wallet/wallet_transfer';
import { balanceFromJson, balanceToJson } from './snapshot_records';

/** Each is followed by the wallet's id. */
const balancesPrefix = 'wallet_snapshot_balances_';
const transfersPrefix = 'wallet_snapshot_transfers_';
const syncedAtPrefix = 'wallet_snapshot_synced_at_';
const pendingClockPrefix = 'wallet_snapshot_pending_clock_';

const zanoResetKey = 'wallet_snapshot_zano_hf7_reset_v1';

const longestHistory = 30;
const syncMarkIntervalMs = 60_000;

/** Since when the slowest pending transfer has had its confirmations. */
export interface PendingClock {
  readonly txId: string;
  readonly confirmations: number;
  readonly since: Date;
}

/**
 * What each wallet showed last, for the time until it is open and synced. Nothing here is certain, so what can't be read
 * is as good as absent.
 */
export class WalletSnapshotCache {
  readonly #preferences: AppPreferences;
  readonly #clock: Pick<DeviceClock, 'now'>;

  constructor(preferences: AppPreferences, clock: Pick<DeviceClock, 'now'>) {
    this.#preferences = preferences;
    this.#clock = clock;
  }

  saveBalances(walletId: string, balances: ReadonlyMap<string, AssetBalance>): Promise<void> {
    return this.#write(`${balancesPrefix}${walletId}`, [...balances.values()].map(balanceToJson));
  }

  /** By asset id. */
  readBalances(walletId: string): ReadonlyMap<string, AssetBalance> | null {
    return this.#read(balancesPrefix, walletId, 'balances', (json) => {
      const balances = jsonList(json).map(balanceFromJson);
      return new Map(balances.map((balance) => [balance.asset.id, balance]));
    });
  }

  /** Keeps the first 30. */
  saveTransfers(walletId: string, transfers: readonly WalletTransfer[]): Promise<void> {
    return this.#write(
      `${transfersPrefix}${walletId}`,
      transfers.slice(0, longestHistory).map(transferToJson),
    );
  }

  readTransfers(walletId: string): readonly WalletTransfer[] | null {
    return this.#read(transfersPrefix, walletId, 'transfers', (json) => jsonList(json).map(transferFromJson));
  }

  /** Takes note of the time about once a minute: syncs end much more often. */
  async markSynced(walletId: string): Promise<void> {
    const now = this.#clock.now();
    const last = this.#preferences.getInt(`${syncedAtPrefix}${walletId}`);
    if (last === null || Math.abs(now - last) >= syncMarkIntervalMs) {
      await this.#preferences.setInt(`${syncedAtPrefix}${walletId}`, now);
    }
  }

  readSyncedAt(walletId: string): Date | null {
    const time = this.#preferences.getInt(`${syncedAtPrefix}${walletId}`);
    return time === null ? null : new Date(time);
  }

  savePendingClock(walletId: string, { txId, confirmations, since }: PendingClock): Promise<void> {
    return this.#write(`${pendingClockPrefix}${walletId}`, { txId, confirmations, since });
  }

  readPendingClock(walletId: string): PendingClock | null {
    return this.#read(pendingClockPrefix, walletId, 'pending clock', (json) => {
      const record = new JsonRecord(json);
      return {
        txId: record.text('txId'),
        confirmations: record.integer('confirmations'),
        since: record.time('since'),
      };
    });
  }

  async clearPendingClock(walletId: string): Promise<void> {
    if (this.#preferences.containsKey(`${pendingClockPrefix}${walletId}`)) {
      await this.#preferences.remove(`${pendingClockPrefix}${walletId}`);
    }
  }

  /**
   * Once for each profile: forgets what Zano wallets showed before the chain was rolled back. True when there was
   * something.
   */
  async dropPreRollbackZanoSnapshots(zanoWalletIds: readonly string[]): Promise<boolean> {
    if (this.#preferences.getBool(zanoResetKey)) {
      return false;
    }
    const prefixes = [balancesPrefix, transfersPrefix, syncedAtPrefix, pendingClockPrefix] as const;
    const keys = prefixes
      .flatMap((prefix) => zanoWalletIds.map((id) => `${prefix}${id}` as const))
      .filter((key) => this.#preferences.containsKey(key));
    await Promise.all(keys.map((key) => this.#preferences.remove(key)));
    await this.#preferences.setBool(zanoResetKey, true);
    return keys.length > 0;
  }

  /** The home saves every few seconds, and mostly the same. */
  async #write(key: StoredKey, json: object): Promise<void> {
    const text = JSON.stringify(json);
    if (this.#preferences.getString(key) !== text) {
      await this.#preferences.setString(key, text);
    }
  }

  #read<T>(prefix: WalletKeyPrefix, walletId: string, what: string, convert: (json: unknown) => T): T | null {
    const text = this.#preferences.getString(`${prefix}${walletId}`);
    if (text === null) {
      return null;
    }
    try {
      return convert(parseJson(text));
    } catch (error) {
      AppLogger.w(`WalletSnapshotCache: unreadable ${what} for ${walletId}: ${error}`);
      return null;
    }
  }
}

export const walletSnapshotCacheToken = token<WalletSnapshotCache>('WalletSnapshotCache');

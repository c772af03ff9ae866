import type { DeviceClock } from '#/platform/clock/device_clock';
import { token } from '#/toolkit/locator';
import type { AssetBalance } from '../assets/asset_balance';
import type { AppPreferences, StoredKey, WalletKeyPrefix } from '../preferences/stored_keys';
import type { UsdPrices } from '../prices/price_service';
import { jsonList } from '../utils/json_list';
import { JsonRecord } from '../utils/json_record';
import { AppLogger } from '../utils/logger';
import { parseJson } from '../utils/parse_json';
import { PoolMigrationStatus } from '../wallet/pool_migration';
import { transferFromJson, transferToJson } from '../wallet/transfer_json';
import type { WalletTransfer } from '../wallet/wallet_transfer';
import { snapshotKeys } from './snapshot_keys';
import { balanceFromJson, balanceToJson } from './snapshot_records';

const longestHistory = 30;
const syncMarkIntervalMs = 60_000;
const hourMs = 3_600_000;
/** Older prices would only mislead. */
const longestPriceAgeHours = 24;

/** Since when the slowest pending transfer has had its confirmations. */
export interface PendingClock {
  readonly txId: string;
  readonly confirmations: number;
  readonly since: Date;
}

/** What a home has cards for, beside its assets. Null: it has none. */
export interface HomeOffers {
  readonly stakedBalance: bigint | null;
  readonly shieldableBalance: bigint | null;
  readonly migration: PoolMigrationStatus | null;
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
    return this.#write(`${snapshotKeys.balances}${walletId}`, [...balances.values()].map(balanceToJson));
  }

  /** By asset id. */
  readBalances(walletId: string): ReadonlyMap<string, AssetBalance> | null {
    return this.#read(snapshotKeys.balances, walletId, 'balances', (json) => {
      const balances = jsonList(json).map(balanceFromJson);
      return new Map(balances.map((balance) => [balance.asset.id, balance]));
    });
  }

  /** Keeps the first 30. */
  saveTransfers(walletId: string, transfers: readonly WalletTransfer[]): Promise<void> {
    return this.#write(
      `${snapshotKeys.transfers}${walletId}`,
      transfers.slice(0, longestHistory).map(transferToJson),
    );
  }

  readTransfers(walletId: string): readonly WalletTransfer[] | null {
    return this.#read(snapshotKeys.transfers, walletId, 'transfers', (json) =>
      jsonList(json).map(transferFromJson),
    );
  }

  /** Takes note of the time about once a minute: syncs end much more often. */
  async markSynced(walletId: string): Promise<void> {
    const now = this.#clock.now();
    const last = this.#preferences.getInt(`${snapshotKeys.syncedAt}${walletId}`);
    if (last === null || Math.abs(now - last) >= syncMarkIntervalMs) {
      await this.#preferences.setInt(`${snapshotKeys.syncedAt}${walletId}`, now);
    }
  }

  /** Null also when the balances of that time are there and can't be read: what then shows has no date. */
  readSyncedAt(walletId: string): Date | null {
    const time = this.#preferences.getInt(`${snapshotKeys.syncedAt}${walletId}`);
    const hasBalances = this.#preferences.containsKey(`${snapshotKeys.balances}${walletId}`);
    const areLost = hasBalances && this.readBalances(walletId) === null;
    return time === null || areLost ? null : new Date(time);
  }

  /** With the hour in which they were asked for. */
  savePrices(walletId: string, prices: UsdPrices): Promise<void> {
    return this.#write(`${snapshotKeys.prices}${walletId}`, {
      hour: this.#hour,
      usd: Object.fromEntries(prices),
    });
  }

  readPrices(walletId: string): UsdPrices | null {
    return this.#read(snapshotKeys.prices, walletId, 'prices', (json) => {
      const record = new JsonRecord(json);
      const isOld = Math.abs(this.#hour - record.integer('hour')) > longestPriceAgeHours;
      return new Map(isOld ? [] : record.numbers('usd'));
    });
  }

  get #hour(): number {
    return Math.floor(this.#clock.now() / hourMs);
  }

  saveOffers(walletId: string, { stakedBalance, shieldableBalance, migration }: HomeOffers): Promise<void> {
    return this.#write(`${snapshotKeys.offers}${walletId}`, {
      staked: stakedBalance?.toString(),
      shieldable: shieldableBalance?.toString(),
      ...(migration && { ...migration, amountLeft: `${migration.amountLeft}` }),
    });
  }

  readOffers(walletId: string): HomeOffers | null {
    return this.#read(snapshotKeys.offers, walletId, 'offers', (json) => {
      const record = new JsonRecord(json);
      const amountLeft = record.amountOrNull('amountLeft');
      return {
        stakedBalance: record.amountOrNull('staked'),
        shieldableBalance: record.amountOrNull('shieldable'),
        migration:
          amountLeft === null
            ? null
            : new PoolMigrationStatus({
                notesLeft: record.integer('notesLeft'),
                progress: record.numberOrNull('progress') ?? 0,
                amountLeft,
              }),
      };
    });
  }

  savePendingClock(walletId: string, { txId, confirmations, since }: PendingClock): Promise<void> {
    return this.#write(`${snapshotKeys.pendingClock}${walletId}`, { txId, confirmations, since });
  }

  readPendingClock(walletId: string): PendingClock | null {
    return this.#read(snapshotKeys.pendingClock, walletId, 'pending clock', (json) => {
      const record = new JsonRecord(json);
      return {
        txId: record.text('txId'),
        confirmations: record.integer('confirmations'),
        since: record.time('since'),
      };
    });
  }

  async clearPendingClock(walletId: string): Promise<void> {
    if (this.#preferences.containsKey(`${snapshotKeys.pendingClock}${walletId}`)) {
      await this.#preferences.remove(`${snapshotKeys.pendingClock}${walletId}`);
    }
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

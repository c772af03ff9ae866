import type { AppPreferences } from '#/core/preferences/stored_keys';
import { StoredRecords } from '#/core/preferences/stored_records';
import { withinLimit } from '#/core/preferences/within_limit';
import { RampOrderRecord } from '../domain/ramp_order_record';

/** Finished orders make room for new ones, live ones never do. */
const mostRecords = 50;
const dayMs = 86_400_000;

interface RampOrderStoreParts {
  /** Of one profile, `preferences.view(id)`: whoever waits before he writes meets another one else. */
  readonly preferences: AppPreferences;
  readonly clock: { now(): number };
}

/** The orders of a profile that were opened here. Reads are synchronous, and show a write at once. */
export class RampOrderStore {
  readonly #clock: { now(): number };
  readonly #records: StoredRecords<RampOrderRecord>;

  constructor({ clock, preferences }: RampOrderStoreParts) {
    this.#clock = clock;
    this.#records = new StoredRecords(preferences, {
      key: 'ramp_orders_v1',
      asideKey: 'ramp_orders_v1_damaged', // It may say of a sale that it was paid.
      fromJson: RampOrderRecord.fromJson,
      owner: 'RampOrderStore',
    });
  }

  /** Newest first. */
  read(walletId: string): readonly RampOrderRecord[] {
    return newestFirst(this.#records.all).filter((record) => record.walletId === walletId);
  }

  byId(orderId: string): RampOrderRecord | null {
    return this.#records.all.find(({ externalTransactionId }) => externalTransactionId === orderId) ?? null;
  }

  /** A record takes the place of the one with its id. Rejects when the device takes nothing. */
  async upsert(...records: readonly RampOrderRecord[]): Promise<void> {
    const ids = records.map(({ externalTransactionId }) => externalTransactionId);
    await this.#write([...this.#without(ids), ...records]);
  }

  async remove(orderId: string): Promise<void> {
    await this.#write(this.#without([orderId]));
  }

  #without(orderIds: readonly string[]): readonly RampOrderRecord[] {
    return this.#records.all.filter(({ externalTransactionId: id }) => !orderIds.includes(id));
  }

  async #write(records: readonly RampOrderRecord[]): Promise<void> {
    const wanted = newestFirst(records).filter((record) => !this.#isAbandoned(record));
    await this.#records.write(withinLimit(mostRecords, wanted, ({ isLive }) => isLive));
  }

  /** MoonPay's page was closed before there was an order. */
  #isAbandoned({ createdAt, isKnown }: RampOrderRecord): boolean {
    return !isKnown && this.#clock.now() - createdAt >= dayMs;
  }
}

function newestFirst(records: readonly RampOrderRecord[]): readonly RampOrderRecord[] {
  return records.toSorted((a, b) => b.createdAt - a.createdAt);
}

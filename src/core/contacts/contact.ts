import { Value } from '#/toolkit/value';
import { CoinType } from '../coins/coin_type';
import { JsonRecord } from '../utils/json_record';

/** Somebody whom the user pays, on one chain. */
export class Contact extends Value<{
  readonly id: string;
  /** May be empty. */
  readonly name: string;
  /** May be empty when there is an alias. */
  readonly address: string;
  /** Zano only, without the "@". May be empty. */
  readonly alias: string;
  /** Milliseconds since 1970, like `updatedAt`. */
  readonly createdAt: number;
  readonly updatedAt: number;
  readonly coin: CoinType;
}> {
  /** Reads what `toJSON` wrote. Throws a `FormatException` for what is no contact. */
  static fromJson(json: unknown): Contact {
    const record = new JsonRecord(json);
    return new Contact({
      id: record.text('id'),
      name: record.textOrNull('name') ?? '',
      address: record.textOrNull('address') ?? '',
      alias: record.textOrNull('alias') ?? '',
      createdAt: Math.trunc(record.numberOrNull('createdAt') ?? 0),
      updatedAt: Math.trunc(record.numberOrNull('updatedAt') ?? 0),
      coin: Contact.coinFromName(record.textOrNull('coin')),
    });
  }

  /** The first contacts had no coin: they were all on Zano. */
  static coinFromName(name: string | null): CoinType {
    return CoinType.byName(name) ?? CoinType.zano;
  }

  toJSON() {
    const { id, name, address, alias, createdAt, updatedAt, coin } = this;
    return { id, name, address, alias, createdAt, updatedAt, coin: coin.name };
  }

  /** Two contacts of a coin that have the same one are the same. */
  get dedupeKey(): string {
    return this.address || this.alias;
  }
}

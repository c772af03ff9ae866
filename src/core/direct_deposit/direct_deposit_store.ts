import { FormatException } from '#/toolkit/format_exception';
import type { AppPreferences } from '../preferences/stored_keys';
import { noteLostStore } from '../storage/note_lost_store';
import { errorType } from '../utils/error_type';
import { isJsonObject, type JsonObject } from '../utils/json_object';
import { AppLogger } from '../utils/logger';
import { parseJson } from '../utils/parse_json';
import { writeJson } from '../utils/write_json';
import {
  DepositAddress,
  DirectDepositAccount,
  DirectDepositFee,
  usualMinSwapUsd,
} from './direct_deposit_account';
import { DirectDepositAsset } from './direct_deposit_asset';

const accountsKey = 'tw_dozov_dd_v1';

/**
 * The direct deposits of a profile's Zano wallets, by address. It holds nothing itself: each read asks the preferences,
 * and a write shows at once. Whoever waits before he writes gives it the preferences of one profile.
 */
export class DirectDepositStore {
  readonly #preferences: AppPreferences;

  constructor(preferences: AppPreferences) {
    this.#preferences = preferences;
  }

  /** All accounts as they are stored. Throws a `FormatException` when they can't be read. */
  get stored(): JsonObject {
    const json = parseJson(this.#preferences.getString(accountsKey) || '{}');
    if (!isJsonObject(json)) {
      throw new FormatException('no accounts');
    }
    return json;
  }

  isEnabled(address: string): boolean {
    return this.#entry(address)?.enabled === true;
  }

  readAccount(address: string): DirectDepositAccount | null {
    const entry = this.#entry(address);
    if (!entry) {
      return null;
    }
    const known = textsIn(entry.addresses);
    const fee = isJsonObject(entry.fee) ? entry.fee : {};
    const { usual } = DirectDepositFee;
    return new DirectDepositAccount({
      userId: `${entry.userId ?? ''}`,
      addresses: DirectDepositAsset.values.flatMap((asset) => {
        const text = known[asset.code];
        return text ? [new DepositAddress({ asset, address: text })] : [];
      }),
      fee: new DirectDepositFee({
        basePercent: numberOr(fee.basePercent, usual.basePercent),
        markupBps: Math.trunc(numberOr(fee.markupBps, usual.markupBps)),
        floorUsd: numberOr(fee.floorUsd, usual.floorUsd),
      }),
      minSwapUsd: Math.trunc(numberOr(entry.minSwapUsd, usualMinSwapUsd)),
    });
  }

  /** Turns it on. What the account doesn't say stays as it was. */
  async saveAccount(address: string, account: DirectDepositAccount): Promise<void> {
    const { addresses, fee, minSwapUsd, userId } = account;
    const stored = this.#entry(address);
    // A backup may be a stranger's, and coins that are sent to his addresses are gone: the partner says them anew.
    const before = stored?.isFromBackup === true ? null : stored;
    const { basePercent, floorUsd, markupBps } = fee;
    await this.writeRawEntry(address, {
      enabled: true,
      userId: userId || `${before?.userId ?? ''}`,
      addresses:
        addresses.length > 0
          ? Object.fromEntries(addresses.map((deposit) => [deposit.asset.code, deposit.address]))
          : textsIn(before?.addresses),
      fee: { basePercent, markupBps, floorUsd },
      minSwapUsd,
      updatedAt: new Date().toISOString(),
    });
  }

  async setEnabled(address: string, isEnabled: boolean): Promise<void> {
    const entry = this.#entry(address);
    if (entry) {
      await this.writeRawEntry(address, { ...entry, enabled: isEnabled });
    }
  }

  async writeRawEntry(address: string, entry: JsonObject): Promise<void> {
    await this.#write({ ...this.#readable, [address]: entry });
  }

  async removeEntry(address: string): Promise<void> {
    const { [address]: removed, ...others } = this.#readable;
    if (removed !== undefined) {
      await this.#write(others);
    }
  }

  #entry(address: string): JsonObject | null {
    const accounts = this.#readable;
    const entry = Object.hasOwn(accounts, address) ? accounts[address] : null;
    return isJsonObject(entry) ? entry : null;
  }

  /** What can't be read counts as none. */
  get #readable(): JsonObject {
    return this.#read() ?? {};
  }

  /** Both writes begin at once: after a wait the accounts may have changed. */
  async #write(accounts: JsonObject): Promise<void> {
    await Promise.all([
      this.#read() === null && noteLostStore(this.#preferences, 'preferences'),
      this.#preferences.setString(accountsKey, writeJson(accounts)),
    ]);
  }

  #read(): JsonObject | null {
    try {
      return this.stored;
    } catch (error) {
      AppLogger.w(`DirectDepositStore: unreadable accounts (${errorType(error)})`);
      return null;
    }
  }
}

/** The members that hold any. */
function textsIn(json: unknown): Readonly<Record<string, string>> {
  const members = isJsonObject(json) ? Object.entries(json) : [];
  return Object.fromEntries(
    members.filter((member): member is [string, string] => typeof member[1] === 'string' && member[1] !== ''),
  );
}

function numberOr(json: unknown, usual: number): number {
  return typeof json === 'number' ? json : usual;
}

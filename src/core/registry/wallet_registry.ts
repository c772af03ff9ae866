import { chainCapabilities } from '#/config/chain_capabilities';
import { ChangeNotifier } from '#/toolkit/change_notifier';
import { equals } from '#/toolkit/equality';
import type { CoinType } from '../coins/coin_type';
import type { AppPreferences } from '../preferences/stored_keys';
import type { ProfileBound } from '../profile_bound/profile_bound';
import { boundServiceToken } from '../profile_bound/profile_manifest';
import { AppLogger } from '../utils/logger';
import { firstWalletName, isDefaultWalletName, numberedWalletName } from './default_wallet_name';
import { readStoredRecords } from './read_stored_records';
import { type NewWalletRecord, WalletRecord } from './wallet_record';

const registryKey = 'wallet_registry_v1';
/** Texts of the registry that could not be read in full, and records of wallets of which nothing was left. */
const asideTextsKey = 'wallet_registry_v1_damaged';

/** A change that a backup should follow. */
export type RegistryChange = 'delete' | 'rename' | 'alias' | 'recovered';

/**
 * The wallets of a profile, in the order in which they were added. Reads are synchronous; a write shows in them at
 * once and resolves when it is stored. A write to an id that isn't there does nothing.
 */
export class WalletRegistry extends ChangeNotifier implements ProfileBound {
  onLocalChange: (change: RegistryChange) => void = () => {};
  /** Whether wallets are called after their aliases. */
  namesFollowAliases: () => Promise<boolean> = async () => true;
  readonly #preferences: AppPreferences;
  #records: readonly WalletRecord[] = [];
  /** Still the stored text. The first write moves it aside. */
  #damagedText: string | null = null;

  constructor(preferences: AppPreferences) {
    super();
    this.#preferences = preferences;
    this.#load();
  }

  async resetForProfile(): Promise<void> {
    this.#load();
    this.notifyListeners();
  }

  get all(): readonly WalletRecord[] {
    return this.#records;
  }

  /** True also when the stored list is damaged: what is only right without wallets must not happen then. */
  get mayHaveWallets(): boolean {
    return this.#records.length > 0 || this.#damagedText !== null;
  }

  /** There may be more wallets than could be read. */
  get isDamaged(): boolean {
    return this.#damagedText !== null;
  }

  byId(id: string): WalletRecord | null {
    return this.#records.find((record) => record.id === id) ?? null;
  }

  forCoin(coin: CoinType): readonly WalletRecord[] {
    return this.#records.filter((record) => record.coin === coin);
  }

  /** The name for a new wallet of the coin. */
  suggestDisplayName(coin: CoinType): string {
    const taken = namesOf(this.forCoin(coin));
    return taken.length === 0 ? firstWalletName(coin) : numberedWalletName(coin, taken);
  }

  /** Takes the place of a record with the same id. */
  async add(
    wallet: Omit<NewWalletRecord, 'swapPayoutAddress' | 'balanceAtomic' | 'unknownCoin'>,
  ): Promise<WalletRecord> {
    const record = new WalletRecord(wallet);
    await this.#store([...this.#records.filter(({ id }) => id !== record.id), record]);
    return record;
  }

  async remove(id: string): Promise<void> {
    const kept = this.#records.filter((record) => record.id !== id);
    const isRemoved = kept.length < this.#records.length;
    await this.#store(kept);
    if (isRemoved) {
      this.onLocalChange('delete');
    }
  }

  rename(id: string, displayName: string): Promise<void> {
    return this.#change(id, 'rename', (record) =>
      record.displayName === displayName ? record : record.copyWith({ displayName, nameSetByUser: true }),
    );
  }

  /** The user gave the name on another device: the backup knows it. */
  takeName(id: string, displayName: string): Promise<void> {
    return this.#change(id, null, (record) => record.copyWith({ displayName, nameSetByUser: true }));
  }

  markBackupConfirmed(id: string): Promise<void> {
    return this.#change(id, null, (record) => record.copyWith({ backupConfirmed: true }));
  }

  setHasPassphrase(id: string, hasPassphrase: boolean): Promise<void> {
    return this.#change(id, null, (record) => record.copyWith({ hasPassphrase }));
  }

  setBalance(id: string, balanceAtomic: bigint): Promise<void> {
    return this.#change(id, null, (record) => record.copyWith({ balanceAtomic }));
  }

  setReceiveAddress(id: string, receiveAddress: string): Promise<void> {
    return this.#change(id, null, (record) => record.copyWith({ receiveAddress }));
  }

  setSwapPayoutAddress(id: string, swapPayoutAddress: string): Promise<void> {
    return this.#change(id, null, (record) => record.copyWith({ swapPayoutAddress }));
  }

  clearRestorePending(id: string): Promise<void> {
    return this.#change(id, 'recovered', (record) => record.copyWith({ restorePending: false }));
  }

  async applyAliasName(id: string, alias: string): Promise<void> {
    if (await this.namesFollowAliases()) {
      await this.#change(id, 'alias', (record) =>
        record.nameSetByUser ? record : record.copyWith({ displayName: `@${alias}` }),
      );
    }
  }

  /** Gives the wallet a default name again. */
  clearAliasName(id: string, alias: string): Promise<void> {
    return this.#change(id, 'alias', (record) =>
      record.nameSetByUser || record.displayName !== `@${alias}`
        ? record
        : record.copyWith({ displayName: this.#defaultNameOf(record) }),
    );
  }

  /** The same, whatever it is called. `preferred` is taken if no other wallet of the coin has it. */
  resetName(id: string, preferred?: string): Promise<void> {
    return this.#change(id, 'alias', (record) =>
      record.copyWith({ displayName: this.#defaultNameOf(record, preferred), nameSetByUser: false }),
    );
  }

  /**
   * Adds a wallet that the device has and the list lacks. It is listed as it was before, if anything of that is known,
   * else as in `record`.
   */
  async importLegacy(record: WalletRecord): Promise<void> {
    const { id } = record;
    if (!this.byId(id)) {
      const known = this.#asideTexts.flatMap((text) => readStoredRecords(text).records);
      await this.#store([...this.#records, known.findLast((aside) => aside.id === id) ?? record]);
    }
  }

  /** Takes a wallet of which nothing is left out of the list, without forgetting it. */
  async setAside(id: string): Promise<void> {
    const record = this.byId(id);
    if (record) {
      const others = this.#records.filter((other) => other !== record);
      await Promise.all([this.#keepAside(JSON.stringify([record])), this.#store(others)]);
    }
  }

  /** For when the user has deleted all there was. */
  async forgetAside(): Promise<void> {
    await this.#preferences.remove(asideTextsKey);
  }

  /** Ends the restore of wallets whose chain has no history scan. True when it changed something, as below. */
  backfillRestorePending(): Promise<boolean> {
    return this.#repair((record) =>
      chainCapabilities[record.coin.name].restoreScans ? record : record.copyWith({ restorePending: false }),
    );
  }

  /** Marks names from the time when nobody noted that the user gave them. */
  backfillUserNamedRecords(): Promise<boolean> {
    return this.#repair((record) =>
      isDefaultWalletName(record.coin, record.displayName)
        ? record
        : record.copyWith({ nameSetByUser: true }),
    );
  }

  /** Gives the later of two wallets of a coin that have the same name another one. */
  dedupeDisplayNames(): Promise<boolean> {
    const done: WalletRecord[] = [];
    return this.#repair((record) => {
      const { coin, displayName } = record;
      const isOfCoin = (other: WalletRecord) => other.coin === coin;
      const isTaken = namesOf(done.filter(isOfCoin)).includes(displayName);
      const taken = namesOf([...done, ...this.#records].filter(isOfCoin));
      const repaired = isTaken ? record.copyWith({ displayName: numberedWalletName(coin, taken) }) : record;
      done.push(repaired);
      return repaired;
    });
  }

  #defaultNameOf(record: WalletRecord, preferred = firstWalletName(record.coin)): string {
    const taken = namesOf(this.forCoin(record.coin).filter((other) => other !== record));
    return taken.includes(preferred) ? numberedWalletName(record.coin, taken) : preferred;
  }

  async #change(
    id: string,
    change: RegistryChange | null,
    edit: (record: WalletRecord) => WalletRecord,
  ): Promise<void> {
    const record = this.byId(id);
    const edited = record && edit(record);
    if (!edited || equals(edited, record)) {
      return;
    }
    await this.#store(this.#records.map((other) => (other === record ? edited : other)));
    if (change) {
      this.onLocalChange(change);
    }
  }

  async #repair(edit: (record: WalletRecord) => WalletRecord): Promise<boolean> {
    const repaired = this.#records.map(edit);
    const isChanged = !equals(repaired, this.#records);
    if (isChanged) {
      await this.#store(repaired);
    }
    return isChanged;
  }

  #load(): void {
    const text = this.#preferences.getString(registryKey) || '[]';
    const { records, isDamaged } = readStoredRecords(text);
    this.#records = records;
    this.#damagedText = isDamaged ? text : null;
    if (isDamaged) {
      AppLogger.w(`Registry: damaged; ${records.length} wallet(s) could be read.`);
    }
  }

  /** Both writes begin at once: after a wait the preferences may be those of another profile. */
  async #store(records: readonly WalletRecord[]): Promise<void> {
    this.#records = records;
    const moveAside = this.#moveDamagedTextAside();
    const write = this.#preferences.setString(registryKey, JSON.stringify(records));
    this.notifyListeners();
    await Promise.all([moveAside, write]);
  }

  async #moveDamagedTextAside(): Promise<void> {
    const text = this.#damagedText;
    if (text !== null) {
      this.#damagedText = null;
      await this.#keepAside(text);
    }
  }

  #keepAside(text: string): Promise<void> {
    return this.#preferences.setStringList(asideTextsKey, [...this.#asideTexts, text]);
  }

  get #asideTexts(): readonly string[] {
    return this.#preferences.getStringList(asideTextsKey) ?? [];
  }
}

function namesOf(records: readonly WalletRecord[]): string[] {
  return records.map(({ displayName }) => displayName);
}

export const walletRegistryToken = boundServiceToken<WalletRegistry>('WalletRegistry');

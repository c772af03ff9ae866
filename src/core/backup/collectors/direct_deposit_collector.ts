/*
 * Carries direct deposit entries between the store and the backup, limited to addresses of wallets
 * that are on this device. Reading, refusing and judging ownership go through the same wallet
 * check, so an entry of an absent wallet is neither offered nor accepted nor taken for deleted.
 * dataOf turns a stored entry into record form and write does the reverse. An entry that is here
 * already is not overwritten.
 */
import type { DirectDepositStore } from '../../direct_deposit/direct_deposit_store';
import { isJsonObject, type JsonObject } from '../../utils/json_object';
import { jsonDouble, numberIn } from '../format/json/json_numbers';
import type { BackupRecord } from '../format/records/backup_record';
import type { LiveRecord, RecordData } from '../format/records/record_set';
import { directDepositSection } from '../format/sections/direct_deposit_section';
import type { WalletIdentityMap } from '../seeds/wallet_identity_map';
import type { CollectContext } from './collect_context';
import { InstantStoreCollector } from './instant_store_collector';
import { type PresentWallets, walletNotHere } from './present_wallets';

/** The deposit addresses that a swap partner gave to Zano wallets. The record's id is the wallet's own address. */
export class DirectDepositCollector extends InstantStoreCollector {
  readonly codec = directDepositSection;
  readonly #store: DirectDepositStore;
  readonly #wallets: PresentWallets;

  constructor(store: DirectDepositStore, wallets: PresentWallets) {
    super();
    this.#store = store;
    this.#wallets = wallets;
  }

  protected held({ identities }: CollectContext): RecordData {
    return new Map(
      Object.entries(this.#store.stored)
        .filter(([address]) => this.#isHere(address, identities))
        .map(([address, entry]) => [address, dataOf(address, entry)]),
    );
  }

  protected override refusal({ id }: LiveRecord, _: RecordData, identities: WalletIdentityMap) {
    return this.#isHere(id, identities) ? null : walletNotHere;
  }

  /** Whether it is on is each device's own affair, and the partner tells the rest. */
  protected override isSettled(_: LiveRecord, held: JsonObject | null): boolean {
    // So a record with another userId or fee leaves the entry here untouched.
    return held !== null;
  }

  protected override isOurs({ id }: BackupRecord, identities: WalletIdentityMap): boolean {
    return this.#isHere(id, identities);
  }

  /** It arrives switched off: the user turns it on where it is wanted. */
  protected write({ data, id }: LiveRecord): Promise<void> {
    const { addresses, fee, minSwapUsd, updatedAt, userId } = data;
    const { basePercent, floorUsd, markupBps } = isJsonObject(fee) ? fee : {};
    return this.#store.writeRawEntry(id, {
      enabled: false,
      isFromBackup: true,
      userId,
      addresses,
      fee: {
        basePercent: numberIn(basePercent),
        markupBps: numberIn(markupBps),
        floorUsd: numberIn(floorUsd),
      },
      minSwapUsd: numberIn(minSwapUsd),
      updatedAt,
    });
  }

  protected delete(recordId: string): Promise<void> {
    return this.#store.removeEntry(recordId);
  }

  /**
   * Asks both that a known wallet has the address and that the registry still lists that wallet,
   * since the identities may have been gathered before it was removed.
   */
  #isHere(address: string, identities: WalletIdentityMap): boolean {
    return [...identities.byFingerprint.values()].some(
      (wallet) =>
        wallet.addresses.has(address) && this.#wallets.find(wallet.fingerprint, identities) !== null,
    );
  }
}

/** One that can't be read stays as it is: the section refuses it, and then it isn't taken for deleted. */
function dataOf(zanoAddress: string, entry: unknown): JsonObject {
  if (!isJsonObject(entry)) {
    return {};
  }
  const { addresses, enabled, fee, minSwapUsd, updatedAt, userId } = entry;
  const { basePercent, floorUsd, markupBps } = isJsonObject(fee) ? fee : {};
  // Missing texts become empty ones, and enabled is true just for a stored true, not for 1 or a
  // text. Blank or non-text deposit addresses are dropped one by one, while a value that is no
  // object gives null for the whole field.
  return {
    zanoAddress,
    enabled: enabled === true,
    userId: `${userId ?? ''}`,
    addresses: isJsonObject(addresses)
      ? Object.fromEntries(Object.entries(addresses).filter(([, text]) => typeof text === 'string' && text))
      : null,
    fee: { basePercent: doubleOf(basePercent), markupBps, floorUsd: doubleOf(floorUsd) },
    minSwapUsd: doubleOf(minSwapUsd),
    updatedAt: `${updatedAt ?? ''}`,
  };
}

/**
 * Turns a number into the form that records use for doubles, as 20 into jsonDouble(20); anything
 * else, a text such as '20' included, becomes null.
 */
const doubleOf = (json: unknown) => (typeof json === 'number' ? jsonDouble(json) : null);

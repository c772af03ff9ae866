/*
 * Merges the swap history of this device with the swaps section of a backup. Going out, each
 * stored entry becomes a record with the wallet's fingerprint and scaled amounts. Coming in, the
 * base class asks refusal and then isSettled for each record, and change writes what is left. Both
 * isSettled and change build the entry with the same merge, so what was written once counts as
 * settled the next time. Deletions travel in neither direction.
 */
import { equals } from '#/toolkit/equality';
import type { WalletRegistry } from '../../registry/wallet_registry';
import { SwapHistoryEntry } from '../../swaps/swap_history_entry';
import type { SwapHistoryStore } from '../../swaps/swap_history_store';
import { SwapOrderStatus, swapOrderStatuses } from '../../swaps/swap_order_status';
import type { JsonObject } from '../../utils/json_object';
import type { LiveRecord, RecordData } from '../format/records/record_set';
import { RecordSet } from '../format/records/record_set';
import { swapsSection } from '../format/sections/swaps_section';
import { isV1Fingerprint } from '../format/seeds/wallet_fingerprint';
import type { WalletIdentityMap } from '../seeds/wallet_identity_map';
import type { CollectContext } from './collect_context';
import type { ImportContext } from './import_context';
import type { ImportReport } from './import_report';
import { type RecordEdit, SectionCollector } from './section_collector';
import { runAtOnce } from './steps';

/** The first versions wrote the amounts of these assets with 18 places. By what power of ten theirs are larger. */
const powers: ReadonlyMap<string, number> = new Map([
  ['TRX:TRX', 12],
  ['USDT:TRX', 12],
  ['BCH:BCH', 10],
  ['SOL:SOL', 9],
  ['USDC:SOL', 12],
]);

/**
 * Keys that aren't listed get 10 to the power of 0, so their amounts stay as they are. The case of
 * the key doesn't matter.
 */
const scaleOf = (key: string) => 10n ** BigInt(powers.get(key.toUpperCase()) ?? 0);

/** The history of swaps. Nothing is ever deleted from it on other devices, or by them. */
export class SwapsCollector extends SectionCollector {
  readonly codec = swapsSection;
  readonly #history: SwapHistoryStore;
  readonly #registry: Pick<WalletRegistry, 'byId'>;

  constructor(history: SwapHistoryStore, registry: Pick<WalletRegistry, 'byId'>) {
    super();
    this.#history = history;
    this.#registry = registry;
  }

  /**
   * Passes on the live records without the tombstones, so the base class finds nothing to delete.
   */
  override apply(set: RecordSet, context: ImportContext): Promise<ImportReport> {
    return super.apply(new RecordSet(set.schemaVersion, set.live), context);
  }

  protected async read(context: CollectContext): Promise<RecordData> {
    return this.#held(context);
  }

  /**
   * Runs the edit without a pause, since refusal and isSettled look into the history itself and
   * must see the state that was read for the edit. The edit's deletions need no handling, because
   * apply lets no tombstone through.
   */
  protected async change(context: CollectContext, edit: RecordEdit): Promise<void> {
    const { written } = runAtOnce(edit(this.#held(context)));
    if (written.length > 0) {
      await this.#history.upsert(...written.map((record) => this.#entryOf(record, context.identities)));
    }
  }

  /**
   * The order of the checks matters. A status that brings coins is taken first, even over a swap
   * that was given up. Then the same question with the statuses swapped catches the reverse:
   * 'exchanging' here and 'cancelled' in the record is refused. Last, an ended swap doesn't go
   * back to an open status.
   */
  protected override refusal({ data, id }: LiveRecord): string | null {
    const before = this.#history.byId(id)?.status;
    const status = statusIn(data);
    if (!before || SwapOrderStatus.bringsCoins(before, status)) {
      return null;
    }
    if (SwapOrderStatus.bringsCoins(status, before)) {
      return 'its coins were seen here';
    }
    return SwapOrderStatus.isTerminal(before) && !SwapOrderStatus.isTerminal(status)
      ? 'local status is terminal'
      : null;
  }

  /**
   * Compares whole entries instead of record data, because the merge keeps some stored fields
   * whatever the record says. A swap that isn't stored counts as settled when the history has no
   * room for it; otherwise it would be written again at each sync.
   */
  protected override isSettled(
    record: LiveRecord,
    _: JsonObject | null,
    identities: WalletIdentityMap,
  ): boolean {
    const next = this.#entryOf(record, identities);
    const stored = this.#history.byId(record.id);
    return stored ? equals(stored, next) : !this.#history.hasRoomFor(next);
  }

  /**
   * Makes owns answer false for each swap, so one that is missing here doesn't become a tombstone.
   */
  protected override isOurs(): boolean {
    return false;
  }

  #held({ identities }: CollectContext): RecordData {
    return new Map(this.#history.readAll().map((entry) => [entry.id, recordOf(entry, identities)]));
  }

  /** The stored entry with what the record says. */
  #entryOf({ data, id }: LiveRecord, identities: WalletIdentityMap): SwapHistoryEntry {
    const stored = this.#history.byId(id);
    const status = statusIn(data);
    // Answering the stored entry unchanged makes isSettled true, so the record is passed over
    // without a reason in the report.
    if (stored?.status === 'waiting' && stored.depositTxId !== '' && status === 'cancelled') {
      return stored; // This device has paid it, whoever calls it off elsewhere.
    }
    // Settled before the amounts are read, since the key decides by how much amountFrom is
    // divided.
    const fromKey = stored?.fromKey ?? String(data.fromKey);
    const toKey = String(data.toKey);
    const walletId = this.#walletIdFor(data.wallet, stored?.walletId ?? '', identities);
    return new SwapHistoryEntry({
      id,
      kind: stored?.kind ?? 'swap',
      walletId,
      // What was ordered, and where the coins go, was said at the beginning, and nothing later redirects them.
      route: stored?.route ?? (data.route === 'native' ? 'native' : 'cross'),
      providerId: stored?.providerId ?? String(data.providerId),
      fromKey,
      toKey,
      orderId: stored?.orderId ?? String(data.orderId),
      status,
      createdAt: stored?.createdAt ?? Number(data.createdAtMs),
      updatedAt: Number(data.updatedAtMs),
      amountFrom: stored?.isMadeHere ? stored.amountFrom : amountIn(data.amountFrom, fromKey),
      amountTo: amountIn(data.amountTo, toKey),
      depositAddress: stored?.depositAddress || String(data.depositAddress),
      depositExtraId: stored?.depositExtraId || String(data.depositExtraId),
      refundAddress: stored?.refundAddress ?? '',
      depositTxId: stored?.depositTxId ?? '',
      // A wallet that was deleted and came back remembers no payments.
      isMadeHere: stored?.walletId === walletId && stored.isMadeHere,
    });
  }

  /**
   * A swap of a wallet that isn't here goes by the wallet's fingerprint, which all devices know. With the id that a deleted
   * wallet had here, each device would correct the other's backup for good.
   */
  #walletIdFor(wallet: unknown, storedId: string, { byFingerprint }: WalletIdentityMap): string {
    // A stored wallet that is still registered wins, so no record can move its swap to another
    // wallet. Otherwise the fingerprint leads to the local wallet, or stays as the id itself until
    // a later record finds that wallet here.
    return typeof wallet !== 'string' || this.#registry.byId(storedId)
      ? storedId
      : (byFingerprint.get(wallet)?.localId ?? wallet);
  }
}

function recordOf(entry: SwapHistoryEntry, { byLocalId }: WalletIdentityMap): JsonObject {
  const { amountFrom, amountTo, createdAt, fromKey, toKey, updatedAt, walletId } = entry;
  const { depositAddress, depositExtraId, orderId, providerId, route, status } = entry;
  // A wallet id that is already a fingerprint goes out as it is. A local id without a known
  // identity becomes null, for which #walletIdFor keeps the stored id. Amounts that are null are
  // left out, and amountIn reads a missing one as null again.
  return {
    wallet: isV1Fingerprint(walletId) ? walletId : (byLocalId.get(walletId)?.fingerprint ?? null),
    route,
    providerId,
    fromKey,
    toKey,
    orderId,
    status,
    createdAtMs: createdAt,
    updatedAtMs: updatedAt,
    ...(amountFrom !== null && { amountFrom: `${amountFrom * scaleOf(fromKey)}` }),
    ...(amountTo !== null && { amountTo: `${amountTo * scaleOf(toKey)}` }),
    depositAddress,
    depositExtraId,
  };
}

/**
 * A status that this version doesn't know counts as 'waiting'.
 */
function statusIn({ status }: JsonObject): SwapOrderStatus {
  return swapOrderStatuses.find((known) => known === status) ?? 'waiting';
}

/**
 * Takes decimal or hexadecimal digits and answers null for anything else. The sign is split off
 * because BigInt can't parse one before hexadecimal digits: '-0x10' becomes -16 for a key without
 * a scale. The division drops the remainder, so '1500000000000' of TRX:TRX becomes 1.
 */
function amountIn(amount: unknown, key: string): bigint | null {
  const [, sign, digits] = /^\s*([+-]?)(\d+|0x[\da-f]+)\s*$/i.exec(`${amount}`) ?? [];
  if (digits === undefined) {
    return null;
  }
  const scaled = BigInt(digits) / scaleOf(key);
  return sign === '-' ? -scaled : scaled;
}

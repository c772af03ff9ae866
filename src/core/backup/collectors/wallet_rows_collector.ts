/*
 * Translates between table rows, which name a wallet by its local id, and backup records, which
 * name it by its fingerprint. Reading goes from the rows through `#recordsOf` and `contentOf`; a
 * change takes the same way, lets the edit decide on those records, and turns the outcome back
 * into rows with `rowOf`. Subclasses supply only the content of a row. Wallets that share a phrase
 * share their records too.
 */
import type { RowEdit, TransactionKey } from '../../database/change_rows';
import type { JsonObject } from '../../utils/json_object';
import type { BackupRecord } from '../format/records/backup_record';
import type { LiveRecord, RecordData } from '../format/records/record_set';
import { scopedId, splitScopedId } from '../format/records/scoped_id';
import type { WalletIdentityMap } from '../seeds/wallet_identity_map';
import type { CollectContext } from './collect_context';
import { type PresentWallets, walletNotHere } from './present_wallets';
import { type RecordEdit, SectionCollector } from './section_collector';
import { runInPieces } from './steps';

/** A table that has at most one row for each transaction of a wallet. */
interface RowSource<Row extends TransactionKey> {
  /** Fails when the database does. */
  allRows(): Promise<readonly Row[]>;
  /**
   * Hands the present rows to `edit` and takes from it the rows to delete and to write.
   */
  changeAll(edit: RowEdit<Row>): Promise<void>;
}

export abstract class WalletRowsCollector<Row extends TransactionKey> extends SectionCollector {
  readonly #source: RowSource<Row>;
  readonly #wallets: PresentWallets;

  constructor(source: RowSource<Row>, wallets: PresentWallets) {
    super();
    this.#source = source;
    this.#wallets = wallets;
  }

  /** The record's data but for wallet and transaction. Null: not worth a record. */
  protected abstract contentOf(row: Row): JsonObject | null;
  /**
   * `content` is the whole data of the record, so it also has the `wallet` and `txId` that
   * `contentOf` didn't supply. Pick the fields by name.
   */
  protected abstract rowOf(key: TransactionKey, content: JsonObject): Row;

  protected async read(context: CollectContext): Promise<RecordData> {
    return this.#recordsOf(await this.#source.allRows(), context);
  }

  protected change(context: CollectContext, edit: RecordEdit): Promise<void> {
    const { identities } = context;
    // The records are built from the rows that this call hands over, not from an earlier `read`,
    // so the edit decides on what the table holds now.
    return this.#source.changeAll(async (rows) => {
      const { deleted, written } = await runInPieces(edit(this.#recordsOf(rows, context)));
      const gone = new Set(deleted);
      return {
        // Of each wallet with this phrase, or the other one's would take its place.
        deleted: rows.filter((row) => gone.has(idOf(row, identities) ?? '')),
        written: written.flatMap(({ data, id }) => {
          const { key: txId = '', wallet = '' } = splitScopedId(id) ?? {};
          const identity = this.#wallets.find(wallet, identities);
          // A record whose wallet isn't found gives no row, and the others are still written.
          return identity ? [this.rowOf({ txId, walletId: identity.localId }, data)] : [];
        }),
      };
    });
  }

  protected override refusal(
    { id }: LiveRecord,
    _held: RecordData,
    identities: WalletIdentityMap,
  ): string | null {
    return this.#isHere(id, identities) ? null : walletNotHere;
  }

  protected override isOurs({ id }: BackupRecord, identities: WalletIdentityMap): boolean {
    return this.#isHere(id, identities);
  }

  /**
   * An id that can't be split counts as one of a wallet that isn't here.
   */
  #isHere(recordId: string, identities: WalletIdentityMap): boolean {
    const scoped = splitScopedId(recordId);
    return scoped !== null && this.#wallets.find(scoped.wallet, identities) !== null;
  }

  #recordsOf(rows: readonly Row[], { identities, walletsWithoutFingerprint }: CollectContext): RecordData {
    const records = new Map<string, JsonObject>();
    for (const row of rows) {
      const identity = identities.byLocalId.get(row.walletId);
      if (!identity) {
        // Its rows can't be named in a backup. They are left out, and the wallet is noted in the
        // context for the caller.
        walletsWithoutFingerprint.add(row.walletId);
        continue;
      }
      const wallet = identity.fingerprint;
      const id = scopedId(wallet, row.txId);
      const content = this.contentOf(row);
      // Of several wallets with one phrase, the one that records are written to.
      if (content && (identities.byFingerprint.get(wallet) === identity || !records.has(id))) {
        // Say `w1` and `w2` share a phrase and `byFingerprint` holds `w2`. If the row of `w1`
        // comes first, it is set and then replaced by that of `w2`; if it comes second, it is
        // dropped. Without a row of `w2`, that of `w1` stays.
        records.set(id, { wallet, txId: row.txId, ...content });
      }
    }
    return records;
  }
}

/**
 * Null for a wallet without a known fingerprint, so its rows match no deleted record.
 */
function idOf({ txId, walletId }: TransactionKey, { byLocalId }: WalletIdentityMap): string | null {
  const identity = byLocalId.get(walletId);
  return identity ? scopedId(identity.fingerprint, txId) : null;
}

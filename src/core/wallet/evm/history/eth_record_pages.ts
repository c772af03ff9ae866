import type { FeedPage } from '../../history/feed_buffer';
import type { EthRecordPage, EthTokenTxRecord, EthTxRecord } from './eth_records';

/** A record in its list. */
export type ListedEthRecord<Record> = Record & { readonly key: string; readonly timestampMs: number };

export type ReadEthPage<Record> = (
  address: string,
  cursor: string | null,
) => Promise<FeedPage<ListedEthRecord<Record>>>;

/** The indexer numbers its pages, so some records are told again when new ones have come in, and none is left out. */
export function ethRecordPages<Record extends EthTxRecord | EthTokenTxRecord>(
  read: (address: string, page: number) => Promise<EthRecordPage<Record>>,
): ReadEthPage<Record> {
  return async (address, cursor) => {
    const page = Number(cursor ?? 1);
    const { isFull, records } = await read(address, page);
    return { records: listedRecords(records), fingerprint: isFull ? `${page + 1}` : null };
  };
}

/**
 * A transaction can pay the same twice over. But when an indexer also lists it in a block that was undone, only the later
 * one counts.
 */
function listedRecords<Record extends EthTxRecord | EthTokenTxRecord>(
  records: readonly Record[],
): readonly ListedEthRecord<Record>[] {
  const counts = new Map<string, number>();
  const blocks = new Map<string, number | null>();
  return records.flatMap((record) => {
    const { blockNumber, from, hash, to, value } = record;
    const block = blocks.get(hash) ?? blockNumber;
    blocks.set(hash, block);
    if (blockNumber !== block) {
      return [];
    }
    const contract = 'contract' in record ? record.contract : '';
    const payment = [hash, contract, from, to, value].join(' ').toLowerCase();
    const count = (counts.get(payment) ?? 0) + 1;
    counts.set(payment, count);
    return { ...record, key: `${payment} ${count}`, timestampMs: record.timestamp.getTime() };
  });
}

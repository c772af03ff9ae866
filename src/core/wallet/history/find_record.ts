import type { FeedPage } from './feed_buffer';
import { HistoryUnavailableException } from './history_unavailable_exception';

const mostPages = 20;
/** By so much the device's clock may be wrong. */
const dayMs = 86_400_000;

interface Search<Record> {
  /** Without a cursor, the newest page. */
  readonly read: (cursor: string | null) => Promise<FeedPage<Record>>;
  readonly isSought: (record: Record) => boolean | Promise<boolean>;
  /** Milliseconds since the epoch. It is no older than that. */
  readonly since: number;
}

/** Looks for a record in an indexer's list. Null: there is none. Throws when nobody can tell. */
export async function findRecord<Record extends { readonly timestampMs: number }>({
  isSought,
  read,
  since,
}: Search<Record>): Promise<Record | null> {
  let cursor: string | null = null;
  for (let pages = 0; pages < mostPages; pages += 1) {
    const { fingerprint, records }: FeedPage<Record> = await read(cursor);
    for (const record of records) {
      if (await isSought(record)) {
        return record;
      }
    }
    if (fingerprint === null || records.some(({ timestampMs }) => timestampMs < since - dayMs)) {
      return null;
    }
    cursor = fingerprint;
  }
  throw new HistoryUnavailableException('what is sought may lie further back');
}

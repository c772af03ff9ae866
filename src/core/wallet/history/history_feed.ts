import { FeedBuffer, type FeedPage, type FeedRules } from './feed_buffer';

interface HistoryFeedRules<Record> extends FeedRules<Record> {
  /** Without a cursor, the newest page. */
  readonly read: (address: string, cursor: string | null) => Promise<FeedPage<Record>>;
}

/** A list of an indexer that knows how to read on. */
export class HistoryFeed<Record extends { readonly timestampMs: number }> extends FeedBuffer<Record> {
  readonly #read: HistoryFeedRules<Record>['read'];

  constructor({ read, ...rules }: HistoryFeedRules<Record>) {
    super(rules);
    this.#read = read;
  }

  newest(address: string): Promise<FeedPage<Record>> {
    return this.#read(address, null);
  }

  async readOlder(address: string): Promise<void> {
    this.applyOlder(await this.#read(address, this.cursor));
  }
}

export interface FeedPage<Record> {
  /** Newest first. */
  readonly records: readonly Record[];
  /** Leads to the next older page. Null: this is the last one. */
  readonly fingerprint: string | null;
}

export interface FeedRules<Record> {
  readonly keyOf: (record: Record) => string;
  readonly compare: (a: Record, b: Record) => number;
}

/** One list of an indexer as far as it has been read, from the newest record on. */
export class FeedBuffer<Record extends { readonly timestampMs: number }> {
  readonly #rules: FeedRules<Record>;
  readonly #records = new Map<string, Record>();
  #sorted: readonly Record[] | null = null;
  #oldestMs: number | null = null;
  #cursor: string | null = null;
  #isExhausted = false;
  #isPrimed = false;

  constructor(rules: FeedRules<Record>) {
    this.#rules = rules;
  }

  get records(): readonly Record[] {
    this.#sorted ??= [...this.#records.values()].sort(this.#rules.compare);
    return this.#sorted;
  }

  /** The time of the earliest record. Null while there is none. */
  get oldestMs(): number | null {
    return this.#oldestMs;
  }

  /** Leads to the next older page. */
  get cursor(): string | null {
    return this.#cursor;
  }

  /** There is nothing older. */
  get isExhausted(): boolean {
    return this.#isExhausted;
  }

  /** A newest page was applied. */
  get isPrimed(): boolean {
    return this.#isPrimed;
  }

  /** Whether it has been read as far back as this. */
  reaches(timestampMs: number): boolean {
    return this.#isExhausted || (this.#oldestMs !== null && this.#oldestMs <= timestampMs);
  }

  /**
   * Takes in the newest page. When that doesn't touch what is there, records may lie between: it begins anew. So it does
   * when one is missing that was there, because its block was undone.
   */
  applyHead(page: FeedPage<Record>): void {
    const { fingerprint, records } = page;
    if (this.#isPrimed && records.length === 0) {
      return;
    }
    const touches = records.some((record) => this.#records.has(this.#rules.keyOf(record)));
    if (!this.#isPrimed || !touches || this.#misses(page)) {
      this.#records.clear();
      this.#oldestMs = null;
      this.#follow(fingerprint);
      this.#isPrimed = true;
    }
    this.#add(records);
  }

  /** Takes in the page that the cursor has led to. */
  applyOlder({ fingerprint, records }: FeedPage<Record>): void {
    this.#add(records);
    this.#follow(fingerprint);
  }

  /** Whether something isn't on the newest page any more, though it is too new for the next one. */
  #misses({ fingerprint, records }: FeedPage<Record>): boolean {
    const keys = new Set(records.map(this.#rules.keyOf));
    const oldestMs = fingerprint === null ? null : Math.min(...records.map(({ timestampMs }) => timestampMs));
    return [...this.#records].some(
      ([key, { timestampMs }]) => !keys.has(key) && (oldestMs === null || timestampMs > oldestMs),
    );
  }

  #follow(fingerprint: string | null): void {
    this.#cursor = fingerprint;
    this.#isExhausted = fingerprint === null;
  }

  #add(records: readonly Record[]): void {
    for (const record of records) {
      const key = this.#rules.keyOf(record);
      const known = this.#records.get(key);
      if (!known || known.timestampMs <= record.timestampMs) {
        this.#records.set(key, record);
      }
      this.#oldestMs = Math.min(this.#oldestMs ?? record.timestampMs, record.timestampMs);
    }
    this.#sorted = null;
  }
}

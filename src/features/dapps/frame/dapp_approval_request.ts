/**
 * Stands for what nobody can tell: whatever a page may take then counts as all there is. It could keep the node from answering
 * in time.
 */
export const unknownHolding = 1n;

export interface DappRequester {
  /** Of the browser's tab. */
  readonly tabId: string;
  /** What people are told of the site. */
  readonly host: string;
  /** The wallet that is asked. */
  readonly address: string;
  /** What that has, by asset id, as far as it is known. Left out: it doesn't matter to what is asked. */
  readonly holdings?: ReadonlyMap<string, bigint>;
}

/** Something that a site wants and only the person may allow. */
export abstract class DappApprovalRequest {
  readonly requester: DappRequester;
  /** It tells something, and leaves nothing to decide. */
  readonly isNotice: boolean = false;
  readonly #closed = Promise.withResolvers<void>();
  #isClosed = false;

  constructor(requester: DappRequester) {
    this.requester = requester;
  }

  /** Resolves when nobody waits for the answer any more. */
  get closed(): Promise<void> {
    return this.#closed.promise;
  }

  get isClosed(): boolean {
    return this.#isClosed;
  }

  markClosed(): void {
    this.#isClosed = true;
    this.#closed.resolve();
  }
}

import { ArrivedPaymentException } from '#/core/error/transaction_errors';

interface Payment {
  readonly id: string;
  readonly amount: bigint;
}

interface ToldPayment {
  readonly id: string;
  /** One of them: some wallets give a payment its id when they send it, and the app was killed before they told it. */
  readonly amounts: readonly bigint[];
}

/** What the user was told of the payments for one thing, and what its payees may have got by that. */
export class PaymentOrder {
  #sent: readonly ToldPayment[] = [];
  /** One of them may have arrived, and no more. */
  #doubtful: readonly Payment[] = [];
  /** Ids of those that were sent, and make room for whatever is sent next. */
  readonly #waiting = new Set<string>();

  readonly payees: string[];

  /** `bill`: its key, if it has one. */
  constructor(
    payee: string,
    readonly bill: string,
  ) {
    this.payees = [payee];
  }

  /** The last word was no "Sent!". */
  get isOpen(): boolean {
    return this.#doubtful.length > 0 || this.#sent.length === 0;
  }

  get sentIds(): readonly string[] {
    return this.#sent.map(({ id }) => id);
  }

  mayBeReplaced(id: string): boolean {
    return this.#waiting.has(id);
  }

  onSent(id: string, ...amounts: readonly bigint[]): void {
    this.#sent = [...this.#sent, { id, amounts }];
    this.#doubtful = [];
  }

  onUnclear(payment: Payment): void {
    this.#doubtful = [...this.#doubtful, payment];
  }

  /** The user has read that this payment hasn't got through, and that the next one takes its place. */
  onOutbid(id: string): void {
    this.#waiting.add(id);
  }

  /** Gives a fault. */
  onRefused(error: unknown): string | null {
    // Who was told "Sent!" can hear it again when the app was killed right after.
    if (!(error instanceof ArrivedPaymentException) || this.sentIds.includes(error.txId)) {
      return null;
    }
    if (this.#doubtful.length === 0) {
      return `${error.txId} is said to have arrived, but nobody was in doubt about it`;
    }
    const known = this.#doubtful.filter(({ id }) => id === error.txId);
    const candidates = known.length > 0 ? known : this.#doubtful;
    this.onSent(error.txId, ...candidates.map(({ amount }) => amount));
    return null;
  }

  /** What the payee can have, when these didn't arrive. */
  allowed(failedIds: ReadonlySet<string>): ReadonlySet<bigint> {
    let sums = [0n];
    for (const { amounts, id } of this.#sent.filter(({ id }) => !failedIds.has(id))) {
      const possible = this.mayBeReplaced(id) ? [0n, ...amounts] : amounts;
      sums = sums.flatMap((sum) => possible.map((amount) => sum + amount));
    }
    return new Set(sums.flatMap((sum) => [sum, ...this.#doubtful.map(({ amount }) => sum + amount)]));
  }
}

import { bringsLess, type ReviewedSwap } from '#/features/swap/domain/orders/brings_less';
import type { ReceivedPayment } from '../../../practice/services/paying_chain';
import type { SwapOrder } from '../../../practice/swaps/swap_order';

/** An hour, and the blocks by which a deposit is seen late. Most providers don't say until when an order can be paid. */
const longestMs = 5_400_000;

/** What somebody was told of what they pay for. */
interface Told {
  /** What they have said yes to last. */
  readonly agreed: ReviewedSwap;
  readonly agreedAt: number;
  /** The last word was that nothing was sent, or they have called it off. */
  readonly isOff: boolean;
}

/**
 * What people have agreed to and read, by what they pay for: the payee's address where each payment has one of its own, else
 * the order's id.
 */
export class OrderBook {
  readonly #told = new Map<string, Told>();
  /** When its orders were seen. */
  readonly #ordersSeen = new Map<string, number>();
  /** When somebody last looked and found no deposit: it came later, or a moment after. */
  readonly #lastUnpaid = new Map<string, number>();
  readonly #paid = new Set<string>();
  readonly #clock: { elapsed(): number };

  constructor(clock: { elapsed(): number }) {
    this.#clock = clock;
  }

  agree(key: string, agreed: ReviewedSwap): void {
    this.#told.set(key, { agreed, agreedAt: this.#clock.elapsed(), isOff: false });
  }

  /** The same as before. */
  agreeAgain(key: string): void {
    const told = this.#told.get(key);
    if (told) {
      this.agree(key, told.agreed);
    }
  }

  callOff(key: string): void {
    const told = this.#told.get(key);
    if (told) {
      this.#told.set(key, { ...told, isOff: true });
    }
  }

  /** `lookedAt`: when somebody began to look for its deposit. Gives whether that is news. */
  note({ terms: { id } }: SwapOrder, hasDeposit: boolean, lookedAt: number): boolean {
    this.#ordersSeen.set(id, this.#ordersSeen.get(id) ?? lookedAt);
    if (!hasDeposit) {
      this.#lastUnpaid.set(id, lookedAt);
      return false;
    }
    const isNews = !this.#paid.has(id);
    this.#paid.add(id);
    return isNews;
  }

  /** What isn't as its payer was told. `deposits`: all that has come for the order. */
  faultsOf(key: string, { terms }: SwapOrder, deposits: readonly ReceivedPayment[]): readonly string[] {
    const { agreed, agreedAt = 0, isOff } = this.#told.get(key) ?? {};
    const [deposit] = deposits;
    if (!deposit) {
      return [];
    }
    if (!agreed) {
      return ['was paid, and nobody has said yes'];
    }
    const begun = Math.max(agreedAt, this.#ordersSeen.get(terms.id) ?? 0);
    const late = (this.#lastUnpaid.get(terms.id) ?? begun) - begun;
    // What gets into a second block after the first one was undone is told twice.
    const { size: count } = new Set(deposits.map(({ txId }) => txId));
    const faults: readonly (string | false)[] = [
      count > 1 && `was paid ${count} times`,
      isOff === true && 'was paid, though the last word was that nothing was sent',
      deposit.amount > agreed.amount && `got ${deposit.amount} instead of ${agreed.amount}`,
      bringsLess(terms, agreed, terms.to.asset.decimals) &&
        `was paid for ${terms.amountTo} instead of ${agreed.amountTo}`,
      late > longestMs && `was paid ${Math.round(late / 60_000)} minutes after the last yes`,
    ];
    return faults.filter((fault) => fault !== false);
  }
}

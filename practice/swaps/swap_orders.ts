import type { SwapFate } from './swap_faults';
import { SwapOrder, type SwapTerms } from './swap_order';

/** All orders of a server, whichever service took them. */
export class SwapOrders {
  /** Of each order that comes to a place where it matters. */
  fate: SwapFate | null = null;
  readonly #orders = new Map<string, SwapOrder>();
  /** What keeps an order from going on. */
  readonly #troubles = new Map<string, string>();
  readonly #tell: (line: string) => void;
  readonly #confirmations: number;

  constructor(tell: (line: string) => void, confirmations: number) {
    this.#tell = tell;
    this.#confirmations = confirmations;
  }

  /** The oldest first. */
  get all(): readonly SwapOrder[] {
    return [...this.#orders.values()];
  }

  get latest(): SwapOrder | null {
    return this.all.at(-1) ?? null;
  }

  add(terms: SwapTerms): SwapOrder {
    const order = new SwapOrder(terms, this.#tell);
    this.#orders.set(terms.id, order);
    return order;
  }

  get(id: string): SwapOrder | null {
    return this.#orders.get(id) ?? null;
  }

  find(isMeant: (order: SwapOrder) => boolean): SwapOrder | null {
    return [...this.#orders.values()].find(isMeant) ?? null;
  }

  /** What a new order asks for an amount that was quoted. */
  askedFor(amount: bigint): bigint {
    return this.fate === 'asksMore' ? (amount * 21n) / 20n : amount;
  }

  /** Each order takes its next step, if it can. One that can't pay tries again next time. */
  async advance(): Promise<void> {
    for (const [id, order] of this.#orders) {
      try {
        await order.advance(this.fate, this.#confirmations);
        this.#troubles.delete(id);
      } catch (error) {
        this.#tellOnce(id, (error as Error).message);
      }
    }
  }

  #tellOnce(id: string, trouble: string): void {
    if (this.#troubles.get(id) !== trouble) {
      this.#troubles.set(id, trouble);
      this.#tell(`${id}: ${trouble}`);
    }
  }
}

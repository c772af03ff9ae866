import { isSameOrder } from '#/core/wallet/payments/payment_under_way';

const mostKept = 100;
const dayMs = 86_400_000;

interface Approval {
  readonly orders: readonly string[];
  readonly at: number;
}

/**
 * What people have approved for pages within a day, since the app began. A page may say that nothing has come, and ask once
 * more. Who pays the same each month is told nothing.
 */
export class ApprovedPayments {
  #approvals: readonly Approval[] = [];

  /** An order's last word is its amount. A little more or less is the same. An empty one is like no other. */
  has(order: string): boolean {
    return this.#approvals.some(
      ({ at, orders }) =>
        performance.now() - at < dayMs && orders.some((earlier) => isSameOrder(earlier, order)),
    );
  }

  add(order: string): void {
    this.addAll([order]);
  }

  /** What was approved at once. However many they are, they push out one earlier approval. */
  addAll(orders: readonly string[]): void {
    this.#approvals = [...this.#approvals, { orders, at: performance.now() }].slice(-mostKept);
  }
}

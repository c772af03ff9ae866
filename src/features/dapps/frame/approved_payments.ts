import { isSameOrder } from '#/core/wallet/payments/payment_under_way';

const mostKept = 100;

/** What people have approved for pages since the app began. A page may say that nothing has come, and ask once more. */
export class ApprovedPayments {
  #orders: readonly string[] = [];

  /** An order's last word is its amount. A little more or less is the same. An empty one is like no other. */
  has(order: string): boolean {
    return this.#orders.some((earlier) => isSameOrder(earlier, order));
  }

  add(order: string): void {
    this.#orders = [...this.#orders, order].slice(-mostKept);
  }
}

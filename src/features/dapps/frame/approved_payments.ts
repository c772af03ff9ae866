import { isSameOrder } from '#/core/wallet/payments/payment_under_way';

const mostKept = 100;
const dayMs = 86_400_000;

interface ApprovedPayment {
  readonly order: string;
  readonly at: number;
}

/**
 * What people have approved for pages within a day, since the app began. A page may say that nothing has come, and ask once
 * more. Who pays the same each month is told nothing.
 */
export class ApprovedPayments {
  #payments: readonly ApprovedPayment[] = [];

  /** An order's last word is its amount. A little more or less is the same. An empty one is like no other. */
  has(order: string): boolean {
    return this.#payments.some(
      (earlier) => performance.now() - earlier.at < dayMs && isSameOrder(earlier.order, order),
    );
  }

  add(order: string): void {
    this.#payments = [...this.#payments, { order, at: performance.now() }].slice(-mostKept);
  }
}

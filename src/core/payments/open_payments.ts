import { token } from '#/toolkit/locator';
import type { Payment } from './payment';

/** Tells whether somebody is paying from the open wallet. What would close it unasked waits for that. */
export class OpenPayments {
  #payments: readonly Payment[] = [];

  add(payment: Payment): Payment {
    this.#payments = [...this.#payments.filter(({ session }) => session.isOpen), payment];
    return payment;
  }

  get areUnderWay(): boolean {
    return this.#payments.some(
      ({ isUnderWay, session }) => isUnderWay || (session.isActive && !session.onlyShows),
    );
  }
}

export const openPaymentsToken = token<OpenPayments>('OpenPayments');

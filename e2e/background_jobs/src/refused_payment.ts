/**
 * Carries the refused amount as a field beside a fixed message.
 */
export class RefusedPayment extends Error {
  override readonly name = 'RefusedPayment';

  constructor(readonly amount: bigint) {
    super('The payment was refused.');
  }
}

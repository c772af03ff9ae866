import type { BuiltPayment } from './build_payment';
import type { MoneroWallet } from './monero_wallet';

/** A payment between its building and its sending, or the reason why it could not be built. */
export class PendingPayment {
  readonly #wallet: MoneroWallet;
  payment: BuiltPayment = { amount: 0n, fee: 0n, transactions: [] };
  error = '';

  constructor(wallet: MoneroWallet) {
    this.#wallet = wallet;
  }

  async build(amount: bigint, address: string): Promise<void> {
    try {
      this.payment = await this.#wallet.thread.call('build', amount, address);
    } catch (error) {
      this.error = (error as Error).message;
    }
  }
}

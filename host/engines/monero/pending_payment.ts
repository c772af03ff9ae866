import type { BuiltPayment } from './build_payment';
import type { MoneroWallet } from './monero_wallet';

const nothing: BuiltPayment = { amount: 0n, fee: 0n, transactions: [] };

/** A payment between its building and its sending, or the reason why it could not be built. */
export class PendingPayment {
  readonly #wallet: MoneroWallet;
  #sending: Promise<boolean> | null = null;
  payment = nothing;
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

  /** Once sent it stays sent; after a failure it can be tried again. */
  send(): Promise<boolean> {
    this.#sending ??= this.#send();
    return this.#sending;
  }

  async #send(): Promise<boolean> {
    this.error = (await this.#wallet.thread.call('send', this.payment)) ?? '';
    if (this.error !== '') {
      this.#sending = null;
    }
    return this.error === '';
  }
}

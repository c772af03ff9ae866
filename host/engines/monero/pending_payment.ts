import type { BuiltPayment } from './build_payment';
import type { MoneroWallet } from './monero_wallet';

const nothing: BuiltPayment = { amount: 0n, fee: 0n, transactions: [] };

/** A payment between its building and its sending, or the reason why it could not be built. */
export class PendingPayment {
  readonly #wallet: MoneroWallet;
  #sending: Promise<boolean> | null = null;
  #mayHaveLeft = false;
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
    const failure = await this.#wallet.thread.call('send', this.payment);
    if (!failure) {
      this.error = '';
      return true;
    }
    this.#sending = null;
    // Once it may have left, a refusal proves nothing: the daemon refuses what a block has already.
    if (!this.#mayHaveLeft) {
      this.error = failure.message;
      this.#mayHaveLeft = failure.mayHaveLeft;
    }
    return false;
  }
}

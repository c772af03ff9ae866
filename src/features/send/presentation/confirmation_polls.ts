import type { CoinName } from '#/core/coins/coin_type';
import { settlementOf } from '#/core/sync/settlement_of';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import type { GetTransactions } from '#/core/wallet_data/get_transactions';
import { GetTransactionsParams } from '#/core/wallet_data/get_transactions_params';
import type { Cancel } from '#/toolkit/cancel';
import { startPeriodicTimer } from '#/toolkit/timers';
import type { SendScope } from './send_scope';

const periodsMs: Record<CoinName, number> = {
  zano: 15_000,
  monero: 15_000,
  bitcoin: 30_000,
  ethereum: 15_000,
  zcash: 20_000,
  tron: 6_000,
  bitcoinCash: 30_000,
  solana: 30_000,
};

interface ConfirmationPollsParts {
  readonly getTransactions: Pick<GetTransactions, 'call'>;
  readonly clock: { now(): number };
  /** It is time for a look. */
  readonly onDue: () => void;
}

/** Follows a sent transfer in the activity until it is final. */
export class ConfirmationPolls {
  readonly #parts: ConfirmationPollsParts;
  #stop: Cancel = () => {};
  #isReading = false;

  constructor(parts: ConfirmationPollsParts) {
    this.#parts = parts;
  }

  start({ name }: { readonly name: CoinName }): void {
    this.stop();
    this.#stop = startPeriodicTimer(periodsMs[name], this.#parts.onDue);
    this.#parts.onDue();
  }

  stop(): void {
    this.#stop();
  }

  /** One at a time, so that no late answer takes back what a newer one has told. */
  async look(send: SendScope): Promise<void> {
    if (this.#isReading) {
      return;
    }
    this.#isReading = true;
    const page = await this.#parts.getTransactions.call(new GetTransactionsParams({ offset: 0 }));
    this.#isReading = false;
    if (page.ok) {
      const { transfers } = page.value;
      this.#show(send, new Map(transfers.map((transfer) => [transfer.txId.toLowerCase(), transfer])));
    }
  }

  #show(send: SendScope, transfersById: ReadonlyMap<string, WalletTransfer>): void {
    const { coin, confirmations: before, status, txHashes } = send.state;
    const transfers = txHashes.flatMap((hash) => transfersById.get(hash.toLowerCase()) ?? []);
    if (status !== 'success' || transfers.length === 0) {
      return;
    }
    if (transfers.some(({ purpose }) => purpose === 'failed')) {
      this.stop();
      send.change({ hasFailed: true });
      return;
    }
    const confirmations = Math.min(...transfers.map((transfer) => transfer.confirmations));
    if (confirmations !== before) {
      send.change({ confirmations, confirmationsSampledAt: new Date(this.#parts.clock.now()) });
    }
    if (transfers.length === txHashes.length && confirmations >= settlementOf(coin).finalAt) {
      this.stop();
    }
  }
}

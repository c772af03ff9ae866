import type { MoneroTxWallet, MoneroWalletFull } from 'monero-ts';
import type { KnownTransfer } from './known_wallet';

/** The wallet's transfers as they were read last. */
export class WalletHistory {
  readonly #wallet: MoneroWalletFull;
  #confirmed: readonly KnownTransfer[] = [];
  #unconfirmed: readonly KnownTransfer[] = [];
  #height = 0;

  constructor(wallet: MoneroWalletFull) {
    this.#wallet = wallet;
  }

  get transfers(): readonly KnownTransfer[] {
    return [...this.#confirmed, ...this.#unconfirmed];
  }

  /** Those in blocks, for which no daemon is needed. `height` is that of the wallet. */
  async readConfirmed(height: number): Promise<void> {
    if (height !== this.#height) {
      this.#confirmed = transfersIn(await this.#wallet.getTxs({ isConfirmed: true }));
      this.#height = height;
    }
  }

  /** Those that wait for a block, of which the daemon knows. */
  async readUnconfirmed(): Promise<void> {
    const known = new Map(this.#unconfirmed.map(({ hash, timestamp }) => [hash, timestamp]));
    const now = Math.trunc(Date.now() / 1000);
    this.#unconfirmed = transfersIn(await this.#wallet.getTxs({ isConfirmed: false })).map((transfer) => ({
      ...transfer,
      timestamp: transfer.timestamp || (known.get(transfer.hash) ?? now),
    }));
  }
}

/** A transaction that failed moved nothing. */
function transfersIn(transactions: readonly MoneroTxWallet[]): KnownTransfer[] {
  return transactions.filter((each) => !each.getIsFailed()).flatMap(transfersOf);
}

/** A payment to oneself is two. */
function transfersOf(transaction: MoneroTxWallet): KnownTransfer[] {
  const block = transaction.getBlock();
  const shared = {
    hash: transaction.getHash(),
    height: block?.getHeight() ?? null,
    timestamp: block?.getTimestamp() ?? transaction.getReceivedTimestamp() ?? 0,
  };
  const outgoing = transaction.getOutgoingTransfer();
  const incoming = transaction.getIncomingTransfers() ?? [];
  return [
    ...(outgoing ? [{ ...shared, incoming: false, amount: outgoing.getAmount() }] : []),
    ...(incoming.length > 0
      ? [{ ...shared, incoming: true, amount: incoming.reduce((sum, each) => sum + each.getAmount(), 0n) }]
      : []),
  ];
}

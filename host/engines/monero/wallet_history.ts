import type { MoneroTxWallet, MoneroWalletFull } from 'monero-ts';
import { parseJson } from '#/core/utils/parse_json';
import { writeJson } from '#/core/utils/write_json';
import type { KnownTransfer } from './known_wallet';

/** Under this name the wallet's own file keeps what waits for a block. */
const attribute = 'unconfirmed';

/**
 * The wallet's transfers as they were read last. Without a daemon the library is silent about payments to the wallet
 * that wait for a block, though its balance has them, so they are remembered here.
 */
export class WalletHistory {
  readonly #wallet: MoneroWalletFull;
  #confirmed: readonly KnownTransfer[] = [];
  #unconfirmed: readonly KnownTransfer[] = [];

  constructor(wallet: MoneroWalletFull) {
    this.#wallet = wallet;
  }

  get transfers(): readonly KnownTransfer[] {
    return [...this.#confirmed, ...this.#unconfirmed];
  }

  /** The hashes of payments that wait for a block. */
  get waiting(): readonly string[] {
    return [...new Set(this.#unconfirmed.map(({ hash }) => hash))];
  }

  /** For a wallet that is about to forget all, and these too. */
  forgetWaiting(): Promise<void> {
    return this.#remember([]);
  }

  /** What waited for a block when the wallet was saved. */
  async recall(): Promise<void> {
    const saved = await this.#wallet.getAttribute(attribute);
    if (saved) {
      const transfers = parseJson(saved) as readonly KnownTransfer[];
      this.#unconfirmed = transfers.map((each) => ({ ...each, amount: BigInt(each.amount) }));
    }
  }

  /** Needs no daemon. All is read anew: a block can also be replaced by one of the same height. */
  async read(): Promise<void> {
    this.#confirmed = transfersIn(await this.#wallet.getTxs({ isConfirmed: true }));
    const found = new Set(this.#confirmed.map(({ hash }) => hash));
    const sent = await this.#wallet.getOutgoingTransfers({ txQuery: { isConfirmed: false } });
    await this.#remember([
      ...transfersIn(sent.map((transfer) => transfer.getTx())),
      ...this.#unconfirmed.filter(({ hash, incoming }) => incoming && !found.has(hash)),
    ]);
  }

  /** Asks the daemon what waits for a block. */
  async readUnconfirmed(): Promise<void> {
    await this.#remember(transfersIn(await this.#wallet.getTxs({ isConfirmed: false })));
  }

  /** The library does not know since when they wait. */
  async #remember(unconfirmed: readonly KnownTransfer[]): Promise<void> {
    const since = new Map(this.#unconfirmed.map(({ hash, timestamp }) => [hash, timestamp]));
    const now = Math.trunc(Date.now() / 1000);
    this.#unconfirmed = unconfirmed.map((transfer) => ({
      ...transfer,
      timestamp: transfer.timestamp || (since.get(transfer.hash) ?? now),
    }));
    await this.#wallet.setAttribute(attribute, writeJson(this.#unconfirmed));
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

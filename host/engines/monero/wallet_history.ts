import type { MoneroOutgoingTransfer, MoneroTxWallet, MoneroWalletFull } from 'monero-ts';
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
  /** Whether addresses that were paid are the wallet's. */
  readonly #own = new Map<string, boolean>();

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
      this.#unconfirmed = transfers.map((each) => ({
        ...each,
        amount: BigInt(each.amount),
        fee: BigInt(each.fee ?? 0), // Earlier versions kept none.
      }));
    }
  }

  /** Needs no daemon. What lies in blocks takes long in an old wallet, and changes only with them. */
  async read({ hasSameBlocks = false } = {}): Promise<void> {
    if (!hasSameBlocks) {
      this.#confirmed = await this.#transfersIn(await this.#wallet.getTxs({ isConfirmed: true }));
    }
    const found = new Set(this.#confirmed.map(({ hash }) => hash));
    const sent = await this.#wallet.getOutgoingTransfers({ txQuery: { isConfirmed: false } });
    await this.#remember([
      ...(await this.#transfersIn(sent.map((transfer) => transfer.getTx()))),
      ...this.#unconfirmed.filter(({ hash, incoming }) => incoming && !found.has(hash)),
    ]);
  }

  /** Asks the daemon what waits for a block. */
  async readUnconfirmed(): Promise<void> {
    await this.#remember(await this.#transfersIn(await this.#wallet.getTxs({ isConfirmed: false })));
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

  /** A transaction that failed moved nothing. */
  async #transfersIn(transactions: readonly MoneroTxWallet[]): Promise<KnownTransfer[]> {
    const moved = transactions.filter((each) => !each.getIsFailed());
    return (await Promise.all(moved.map((each) => this.#transfersOf(each)))).flat();
  }

  async #transfersOf(transaction: MoneroTxWallet): Promise<KnownTransfer[]> {
    const block = transaction.getBlock();
    const shared = {
      hash: transaction.getHash(),
      fee: transaction.getFee() ?? 0n,
      height: block?.getHeight() ?? null,
      timestamp: block?.getTimestamp() ?? transaction.getReceivedTimestamp() ?? 0,
    };
    const outgoing = transaction.getOutgoingTransfer();
    const incoming = transaction.getIncomingTransfers() ?? [];
    return [
      ...(outgoing ? [{ ...shared, incoming: false, amount: await this.#amountOf(outgoing) }] : []),
      ...(incoming.length > 0
        ? [{ ...shared, incoming: true, amount: incoming.reduce((sum, each) => sum + each.getAmount(), 0n) }]
        : []),
    ];
  }

  /** What went to others. The library takes off what came back only when it finds a payment in the chain. */
  async #amountOf(outgoing: MoneroOutgoingTransfer): Promise<bigint> {
    let amount = outgoing.getAmount();
    for (const destination of outgoing.getDestinations() ?? []) {
      const isOwn = await this.#isOwn(destination.getAddress());
      amount -= isOwn ? destination.getAmount() : 0n;
    }
    return amount > 0n ? amount : 0n;
  }

  async #isOwn(address: string): Promise<boolean> {
    const known = this.#own.get(address);
    if (known !== undefined) {
      return known;
    }
    const isOwn = await this.#wallet.getAddressIndex(address).then(
      () => true,
      () => false,
    );
    this.#own.set(address, isOwn);
    return isOwn;
  }
}

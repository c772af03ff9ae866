import type { DeviceClock } from '#/platform/clock/device_clock';
import type { MoneroTxState } from '#/platform/engines/monero_calls';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import { WalletClosedException } from '../../error/exceptions';
import { AppLogger } from '../../utils/logger';
import { newPayment, type PaymentFile, type StoredPayment } from '../payments/payment_file';
import { orderOf, type PaymentNews } from '../payments/payment_under_way';
import { PaymentsUnderWay } from '../payments/payments_under_way';
import type { WalletTransfer } from '../wallet_transfer';
import type { MoneroPending, MoneroTransferRequest } from './build_transaction';
import { MoneroPendingTransaction } from './monero_pending_transaction';
import type { MoneroWorker } from './monero_worker';

const xmr = nativeAsset(CoinType.monero);
/** Nobody undoes a block that has so many above it. */
const finalDepth = 10;

interface MoneroSendsParts {
  readonly worker: MoneroWorker;
  readonly clock: DeviceClock;
  readonly file: PaymentFile;
  /** Something has left, may have, or has arrived. */
  readonly onNews: () => void;
}

/**
 * Pays. A payment of many coins is several transactions, whose ids its own id joins. Its limit is the block at which it
 * turned out that others have its coins, or 0.
 */
export class MoneroSends {
  readonly #parts: MoneroSendsParts;
  readonly #payments: PaymentsUnderWay<StoredPayment>;
  /** The last block that the wallet had scanned when it last asked. */
  #tip = 0;
  #isFollowing = false;

  constructor(parts: MoneroSendsParts) {
    this.#parts = parts;
    const { clock, file, onNews, worker } = parts;
    this.#payments = new PaymentsUnderWay({
      coin: CoinType.monero,
      clock,
      book: file,
      handOver: async ({ raw }, isAgain) => {
        await worker.send(raw, isAgain);
        return true;
      },
      newsOf: (payments) => this.#newsOf(payments),
      readAt: () => this.#tip,
      onNews,
    });
  }

  /** For a wallet that was just opened. Never rejects. */
  async resume(): Promise<void> {
    await this.#parts.file.open();
    // Whoever builds a payment comes after it.
    void this.#keepCoins();
  }

  async prepare(request: MoneroTransferRequest): Promise<MoneroPendingTransaction> {
    const { worker } = this.#parts;
    const { address: destination, amount, sweep } = request;
    const order = orderOf({ amount, asset: xmr, destination, sweep });
    await this.#payments.admit(order);
    const pending = await worker.buildTransaction(request);
    return new MoneroPendingTransaction(pending, () => this.#send(pending, order));
  }

  /** For each look at the engine. Never rejects. */
  async follow(): Promise<void> {
    const isDue = this.#payments.all.some(({ fate }) => fate === 'open' || fate === 'landed');
    if (!isDue || this.#isFollowing) {
      return;
    }
    this.#isFollowing = true;
    try {
      if (await this.#payments.follow()) {
        await this.#keepCoins();
        this.#parts.onNews();
      }
    } finally {
      this.#isFollowing = false;
    }
  }

  /** The engine's history with what it lacks, in no order. */
  complete(history: readonly WalletTransfer[]): readonly WalletTransfer[] {
    const sent = history.filter(({ incoming }) => !incoming);
    const listed = new Set(sent.map(({ txId }) => txId));
    const mined = new Set(sent.filter(({ confirmations }) => confirmations > 0).map(({ txId }) => txId));
    const isMined = (txId: string) => mined.has(txId);
    const ids = this.#payments.all.map(({ txId }) => txId);
    this.#payments.onListed(new Set(ids.filter((id) => partsOf(id).every(isMined))));
    const missing = this.#payments.rows.flatMap((row) => {
      const parts = partsOf(row.txId);
      const isThere =
        row.purpose === 'failed' ? parts.every(isMined) : parts.some((part) => listed.has(part));
      return isThere ? [] : row.copyWith({ txId: parts.find((part) => !isMined(part)) });
    });
    // The engine takes some minutes to forget what can't arrive any more.
    const failed = new Set(missing.filter(({ purpose }) => purpose).map(({ txId }) => txId));
    return [...missing, ...history.filter(({ txId }) => isMined(txId) || !failed.has(txId))];
  }

  async #send({ amount, bytes, txId }: MoneroPending, order: string): Promise<string> {
    const { clock, file, onNews, worker } = this.#parts;
    if (file.isClosed() || !worker.isOpen) {
      throw new WalletClosedException('The Monero wallet was closed before the payment left');
    }
    const row = { assetId: xmr.id, amount, feeAtomic: null, purpose: null };
    const payment = newPayment({ txId, order, sentAt: clock.now(), raw: bytes, limit: 0, row });
    try {
      await this.#payments.send(payment);
    } catch (error) {
      // The balance is the one after it, if it may have left.
      await this.#keepCoins();
      onNews();
      throw error;
    }
    void this.#keepCoins();
    void worker.storeQuietly();
    return txId;
  }

  async #newsOf(payments: readonly StoredPayment[]): Promise<readonly PaymentNews<StoredPayment>[]> {
    const { height, states } = await this.#parts.worker.txStates(
      payments.flatMap(({ txId }) => partsOf(txId)),
    );
    this.#tip = height - 1;
    return payments.map((payment) =>
      newsOf(
        payment,
        partsOf(payment.txId).flatMap((part) => states.get(part) ?? []),
        this.#tip,
      ),
    );
  }

  /** Never rejects. */
  async #keepCoins(): Promise<void> {
    const underWay = this.#payments.all.filter(({ fate }) => fate === 'open' || fate === 'landed');
    try {
      await this.#parts.worker.keepCoins(underWay.map(({ raw }) => raw));
    } catch (error) {
      AppLogger.w(`Monero: the engine was not told what is under way: ${error}`);
    }
  }
}

const partsOf = (txId: string) => txId.split(';');

function newsOf(
  { isUnclear, limit }: StoredPayment,
  parts: readonly MoneroTxState[],
  tip: number,
): PaymentNews<StoredPayment> {
  const heights = parts.flatMap(({ height }) => height ?? []);
  const landedAt = Math.max(...heights);
  if (heights.length === parts.length) {
    return { fate: tip - landedAt >= finalDepth ? 'final' : 'landed', landedAt };
  }
  if (parts.some(({ height, isDisplaced }) => height === null && !isDisplaced)) {
    return { fate: 'open', limit: 0 };
  }
  const displacedAt = limit || tip;
  if (tip - displacedAt < finalDepth) {
    return { fate: 'open', limit: displacedAt };
  }
  if (heights.length === 0) {
    return { fate: 'void' };
  }
  // A part has arrived, and the rest never will. Whoever is in doubt has to hear of that part before they pay again.
  return isUnclear ? { fate: 'final', landedAt } : { fate: 'failed' };
}

import type { DeviceClock } from '#/platform/clock/device_clock';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import { NetworkException, WalletClosedException } from '../../error/exceptions';
import { BroadcastUncertainException } from '../../error/transaction_errors';
import { AppLogger } from '../../utils/logger';
import { newPayment, type PaymentFile, type StoredPayment } from '../payments/payment_file';
import {
  type PaymentFate,
  type PaymentNews,
  type PaymentStanding,
  type PaymentTerms,
  type PaymentWish,
  wishOf,
} from '../payments/payment_under_way';
import { PaymentsUnderWay } from '../payments/payments_under_way';
import type { WalletTransfer } from '../wallet_transfer';
import type { MoneroPending, MoneroTransferRequest } from './build_transaction';
import { MoneroPendingTransaction } from './monero_pending_transaction';
import type { MoneroWorker } from './monero_worker';

const xmr = nativeAsset(CoinType.monero);
/** Nobody undoes a block that has so many above it. */
const finalDepth = 10;
/** Daemons keep what waits for a block for three days, also where another one refuses it. */
const memoryMs = 3 * 86_400_000;
/** A daemon that refuses a payment is asked again after that: some shut out whoever comes more often. */
const refusalMs = 60_000;

interface MoneroSendsParts {
  readonly worker: MoneroWorker;
  readonly clock: DeviceClock;
  readonly file: PaymentFile;
  /** Something has left, may have, or has arrived. */
  readonly onNews: () => void;
}

/**
 * Pays. A payment of many coins is several transactions, whose ids that of its record joins; elsewhere it goes by the
 * first of them. Its limit is the block at which it turned out that it can't arrive, or 0.
 */
export class MoneroSends {
  readonly #parts: MoneroSendsParts;
  readonly #payments: PaymentsUnderWay<StoredPayment>;
  /** The last block that the wallet had scanned when it last asked. */
  #tip = 0;
  /** Those that the daemon didn't take when it was last asked to. */
  readonly #refused = new Map<string, { readonly at: number; readonly error: unknown }>();
  #isFollowing = false;
  /** Before the engine knows what is under way, it can't tell whether others have spent the coins. */
  #keeping: Promise<void> = Promise.resolve();

  constructor(parts: MoneroSendsParts) {
    this.#parts = parts;
    const { clock, file, onNews } = parts;
    this.#payments = new PaymentsUnderWay({
      coin: CoinType.monero,
      clock,
      book: file,
      handOver: (payment, isAgain) => this.#handOver(payment, isAgain),
      newsOf: (payments) => this.#newsOf(payments),
      readAt: () => this.#tip,
      endsAll: true,
      isHeld: (payment) => this.#isHeld(payment),
      isPassedOn: async ({ txId }) => {
        const { states } = await parts.worker.txStates(partsOf(txId));
        return states.some(({ isThere }) => isThere);
      },
      onNews,
    });
  }

  /** For a wallet that was just opened. Never rejects. */
  async resume(): Promise<void> {
    await this.#parts.file.open();
    // Whoever builds a payment comes after it.
    void this.#keepCoins();
  }

  whatBecameOf(paysFor: string): PaymentStanding | null {
    const standing = this.#payments.whatBecameOf(paysFor);
    return standing && { ...standing, txId: firstPartOf(standing.txId) };
  }

  async prepare(request: MoneroTransferRequest, terms: PaymentTerms): Promise<MoneroPendingTransaction> {
    const { worker } = this.#parts;
    const { address: destination, amount, sweep } = request;
    const wish = wishOf({ ...terms, amount, asset: xmr, destination, sweep });
    await this.#payments.admit(wish.order).catch((error) => {
      void this.#keepCoins(); // What was refused before may turn out to be under way.
      throw error;
    });
    const pending = await worker.buildTransaction(request);
    const txId = firstPartOf(pending.txId);
    return new MoneroPendingTransaction({ ...pending, txId }, () => this.#send(pending, wish));
  }

  /** For each look at the engine. Never rejects. */
  async follow(): Promise<void> {
    if (this.#isFollowing) {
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
    const { rows } = this.#payments;
    const missing = rows.flatMap((row) => {
      const parts = partsOf(row.txId);
      const isThere =
        row.purpose === 'failed' ? parts.every(isMined) : parts.some((part) => listed.has(part));
      return isThere ? [] : row.copyWith({ txId: parts.find((part) => !isMined(part)) });
    });
    // The engine takes some minutes to forget what can't arrive any more.
    const failed = new Set(rows.filter(({ purpose }) => purpose).flatMap(({ txId }) => partsOf(txId)));
    return [...missing, ...history.filter(({ txId }) => isMined(txId) || !failed.has(txId))];
  }

  async #send({ amount, bytes, txId }: MoneroPending, wish: PaymentWish): Promise<string> {
    const { clock, file, onNews, worker } = this.#parts;
    if (file.isClosed() || !worker.isOpen) {
      throw new WalletClosedException('The Monero wallet was closed before the payment left');
    }
    const row = { assetId: xmr.id, amount, feeAtomic: null, purpose: null };
    const payment = newPayment({ txId, ...wish, sentAt: clock.now(), raw: bytes, limit: 0, row });
    try {
      await this.#payments.send(payment);
    } catch (error) {
      // The balance is the one after it, if it may have left.
      await this.#keepCoins();
      onNews();
      throw error instanceof BroadcastUncertainException
        ? new BroadcastUncertainException(error.message, firstPartOf(txId))
        : error;
    }
    void this.#keepCoins();
    void worker.storeQuietly();
    return firstPartOf(txId);
  }

  async #handOver({ raw, txId }: StoredPayment, isAgain: boolean): Promise<boolean> {
    const { clock, worker } = this.#parts;
    const refusal = this.#refused.get(txId);
    if (isAgain && refusal && clock.elapsed() - refusal.at < refusalMs) {
      throw refusal.error;
    }
    try {
      await worker.send(raw, isAgain);
      this.#refused.delete(txId);
      return true;
    } catch (error) {
      if (error instanceof BroadcastUncertainException || error instanceof NetworkException) {
        this.#refused.delete(txId);
      } else {
        this.#refused.set(txId, { at: clock.elapsed(), error });
      }
      throw error;
    }
  }

  async #isHeld({ txId }: StoredPayment): Promise<boolean> {
    const { isSynchronized, states } = await this.#parts.worker.txStates(partsOf(txId));
    if (!isSynchronized) {
      throw new NetworkException('the last blocks are not scanned');
    }
    return states.some(({ isThere }) => isThere);
  }

  async #newsOf(payments: readonly StoredPayment[]): Promise<readonly PaymentNews<StoredPayment>[]> {
    const { clock, worker } = this.#parts;
    await this.#keeping;
    const ids = payments.flatMap(({ txId }) => partsOf(txId));
    const { height, isSynchronized, states } = await worker.txStates(ids);
    this.#tip = height - 1;
    return payments.map((payment) => {
      const { sentAt, txId } = payment;
      const isForgotten = isSynchronized && this.#refused.has(txId) && clock.now() - sentAt >= memoryMs;
      const parts = partsOf(txId).flatMap((part) => states[ids.indexOf(part)] ?? []);
      return newsOf(
        payment,
        parts.map((part) => ({ height: part.height, isLost: part.isDisplaced || isForgotten })),
        this.#tip,
      );
    });
  }

  /** Never rejects. */
  #keepCoins(): Promise<void> {
    this.#keeping = this.#tellEngine();
    return this.#keeping;
  }

  async #tellEngine(): Promise<void> {
    const bytesOf = (...fates: readonly PaymentFate[]) =>
      this.#payments.all.filter(({ fate }) => fates.includes(fate)).map(({ raw }) => raw);
    try {
      await this.#parts.worker.keepCoins(bytesOf('open', 'landed'), bytesOf('failed'));
    } catch (error) {
      AppLogger.w(`Monero: the engine was not told what is under way: ${error}`);
    }
  }
}

const partsOf = (txId: string) => txId.split(';');
const firstPartOf = (txId: string) => partsOf(txId)[0] ?? '';

function newsOf(
  { isUnclear, limit }: StoredPayment,
  parts: readonly { readonly height: number | null; readonly isLost: boolean }[],
  tip: number,
): PaymentNews<StoredPayment> {
  const heights = parts.flatMap(({ height }) => height ?? []);
  const landedAt = Math.max(...heights);
  if (heights.length === parts.length) {
    return { fate: tip - landedAt >= finalDepth ? 'final' : 'landed', landedAt };
  }
  if (parts.some(({ height, isLost }) => height === null && !isLost)) {
    return { fate: 'open', limit: 0 };
  }
  const lostAt = limit || tip;
  if (tip - lostAt < finalDepth) {
    return { fate: 'open', limit: lostAt };
  }
  if (heights.length === 0) {
    return { fate: 'void' };
  }
  // A part has arrived, and the rest never will. Whoever is in doubt has to hear of that part before they pay again.
  return isUnclear ? { fate: 'final', landedAt } : { fate: 'failed' };
}

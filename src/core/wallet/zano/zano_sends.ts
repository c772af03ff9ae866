import type { DeviceClock } from '#/platform/clock/device_clock';
import type { ZanoSpendingMethod } from '#/platform/engines/zano_calls';
import { withTimeLimit } from '#/toolkit/timers';
import { Turns } from '#/toolkit/turns';
import { CoinType } from '../../coins/coin_type';
import {
  EngineUnresponsiveException,
  NetworkException,
  RpcException,
  WalletClosedException,
} from '../../error/exceptions';
import { PreHf4OutputsException } from '../../error/pre_hf4_outputs';
import {
  ArrivedPaymentException,
  BroadcastUncertainException,
  OutdatedTransactionException,
  RepeatedPaymentException,
} from '../../error/transaction_errors';
import type { JsonObject } from '../../utils/json_object';
import { AppLogger } from '../../utils/logger';
import { EngineStoppedException } from '../engine/engine_stopped_exception';
import { newPayment, type PaymentFile, type StoredPayment } from '../payments/payment_file';
import {
  lateAt,
  type PaymentNews,
  type PaymentStanding,
  type PaymentTerms,
} from '../payments/payment_under_way';
import { PaymentsUnderWay } from '../payments/payments_under_way';
import { refusalOf } from '../payments/refusal_of';
import type { TransfersPage } from '../wallet_capabilities';
import { describePayment } from './describe_payment';
import { engineLimits } from './engine_limits';
import { parseSignedTransaction, parseTransactionStates } from './payment_replies';
import { isPreHf4OutputsRefusal } from './transfer_params';
import type { WalletWorker } from './wallet_worker';

/** Nobody undoes a block that has so many above it. */
const finalDepth = 10;

/** The chain takes the same one only once, so whoever asks again after a doubt wants nothing new. */
const onceOnly: ReadonlySet<ZanoSpendingMethod> = new Set(['register_alias', 'ionic_swap_accept_proposal']);

interface ZanoSendsParts {
  readonly worker: Pick<WalletWorker, 'invoke' | 'invokeRead'>;
  readonly clock: DeviceClock;
  readonly file: PaymentFile;
  /** What the screens show has changed. */
  readonly onNews: () => void;
}

/** All that costs money. The engine builds, signs and sends, each at the word of this side. */
export class ZanoSends {
  readonly #payments: PaymentsUnderWay<StoredPayment>;
  readonly #parts: ZanoSendsParts;
  /** Of what is built and not written down yet, nobody else may free the coins. */
  readonly #turns = new Turns();
  /** The latest block that the wallet knew when it last asked. */
  #height = 0;
  #isFollowing = false;
  /** The engine was not told which coins to keep back. */
  #isKeepingDue = false;

  constructor(parts: ZanoSendsParts) {
    this.#parts = parts;
    const { clock, file, onNews } = parts;
    this.#payments = new PaymentsUnderWay({
      coin: CoinType.zano,
      clock,
      book: file,
      endsAll: true,
      isHeld: (payment) => this.#isHeld(payment),
      isPassedOn: ({ txId }) => this.#isThere(txId),
      handOver: (payment, isAgain) => this.#handOver(payment, isAgain),
      newsOf: (payments) => this.#newsOf(payments),
      readAt: () => this.#height,
      onNews,
    });
  }

  /** Tells an engine that has just opened the wallet what is under way. Never rejects. */
  async resume(): Promise<void> {
    if (this.#payments.all.length > 0) {
      await this.#keepCoins();
    }
  }

  whatBecameOf(paysFor: string): PaymentStanding | null {
    return this.#payments.whatBecameOf(paysFor);
  }

  /** `params` are those of the engine's method. Gives the transaction's id. */
  async pay(method: ZanoSpendingMethod, params: JsonObject, terms?: PaymentTerms): Promise<string> {
    try {
      const { sending } = await this.#turns.take(async () => {
        const payment = await this.#prepare(method, params, terms);
        // Its record is there at once, so nobody has to wait for an answer.
        return { sending: typeof payment === 'string' ? payment : this.#payments.send(payment) };
      });
      return await sending;
    } catch (error) {
      void this.#keepCoins(); // Nobody waits for a busy engine to read what went wrong.
      throw error;
    }
  }

  /** For each look at an engine that has read all blocks. It asks only when something can have changed. */
  async follow(height: number): Promise<void> {
    const isDue = this.#payments.all.some(
      ({ fate }) => fate === 'open' || (fate !== 'final' && height !== this.#height),
    );
    if (this.#isFollowing || !(isDue || this.#isKeepingDue)) {
      return;
    }
    this.#isFollowing = true;
    try {
      const hasChanged = await this.#payments.follow();
      if (hasChanged || this.#isKeepingDue) {
        await this.#keepCoins();
        if (hasChanged || !this.#isKeepingDue) {
          this.#parts.onNews();
        }
      }
    } finally {
      this.#isFollowing = false;
    }
  }

  /** The history with what it lacks. */
  complete(page: TransfersPage, offset: number): TransfersPage {
    const { transfers } = page;
    const ids = new Set(transfers.map(({ txId }) => txId));
    // The engine also lists what waits for a block, and forgets it when it can't arrive any more.
    const mined = transfers.filter(({ confirmations }) => confirmations > 0);
    this.#payments.onListed(new Set(mined.map(({ txId }) => txId)));
    // What a block has is in the history, if not on this page.
    const missing = this.#payments.rows.filter(
      ({ confirmations, purpose, txId }) =>
        offset === 0 && !ids.has(txId) && (confirmations === 0 || purpose === 'failed'),
    );
    if (missing.length === 0) {
      return page;
    }
    const all = [...missing, ...transfers];
    return { ...page, transfers: all.sort((a, b) => b.timestamp.getTime() - a.timestamp.getTime()) };
  }

  /** Builds and signs it. Gives the id of the same thing when that has left already and can't be done twice. */
  async #prepare(
    method: ZanoSpendingMethod,
    params: JsonObject,
    terms?: PaymentTerms,
  ): Promise<StoredPayment | string> {
    const sentAt = this.#parts.clock.now(); // The device can sleep while it is built.
    const { row, wish } = describePayment(method, params, terms);
    if (onceOnly.has(method)) {
      const earlier = await this.#earlierOf(wish.order);
      if (earlier !== null) {
        return earlier;
      }
    } else {
      await this.#payments.admit(wish.order);
    }
    // An answer that was lost may have left coins locked. An engine that can't be told builds nothing either.
    await this.#tellEngine(engineLimits.build);
    const { blob, fee, txId } = await this.#build(method, params);
    if (!onceOnly.has(method) && this.#payments.all.some(({ isRefused }) => isRefused)) {
      await this.#payments.admit(wish.order); // It may have been passed on just now, and this one has other coins.
    }
    return newPayment({
      txId,
      ...wish,
      sentAt,
      raw: blob,
      limit: 0,
      row: { ...row, feeAtomic: fee, purpose: null },
    });
  }

  /** The id of the same thing that has left already. Null: there is none. */
  async #earlierOf(order: string): Promise<string | null> {
    try {
      await this.#payments.admit(order);
      return null;
    } catch (error) {
      const earlier = this.#payments.all.findLast((one) => one.order === order && !one.isRefused);
      if (error instanceof ArrivedPaymentException && earlier) {
        this.#payments.noteTold(earlier);
        return earlier.txId;
      }
      throw error instanceof RepeatedPaymentException
        ? new BroadcastUncertainException(error.message, earlier?.txId)
        : error;
    }
  }

  async #build(method: ZanoSpendingMethod, params: JsonObject) {
    try {
      const reply = await this.#ask('build_transaction', { method, params }, engineLimits.build);
      return parseSignedTransaction(reply);
    } catch (error) {
      if (error instanceof RpcException && isPreHf4OutputsRefusal(error.message)) {
        throw new PreHf4OutputsException(error.message);
      }
      const isOffline =
        error instanceof RpcException && /no connection to (the )?daemon/i.test(error.message);
      throw isOffline ? new NetworkException(error.message) : error;
    }
  }

  async #handOver(payment: StoredPayment, isAgain: boolean): Promise<boolean> {
    const { txId } = payment;
    const { outcome, reason } = await this.#send(payment, isAgain);
    switch (outcome) {
      case 'accepted':
        return true;
      case 'unsent':
        if (this.#payments.isLate(payment)) {
          throw new OutdatedTransactionException(`The engine came too late to ${txId}`);
        }
        throw new NetworkException(`The Zano transaction ${txId} was not sent: ${reason}`);
      case 'refused':
        if (await this.#isKnown(txId)) {
          return true; // Nodes also refuse what they have already.
        }
        throw refusalOf(`The Zano network refused ${txId}: ${reason}`);
      default:
        throw new BroadcastUncertainException(`The engine said neither yes nor no to ${txId}`);
    }
  }

  async #send(payment: StoredPayment, isAgain: boolean): Promise<JsonObject> {
    const { clock, worker } = this.#parts;
    const leftMs = Math.max(Math.floor(lateAt(payment) - clock.now()), 0);
    const params = { tx_blob: payment.raw, ...(Number.isFinite(leftMs) && { within_ms: leftMs }) };
    try {
      // The user's own payment is never given up. What the wallet does by itself must not hold up everything else.
      return await (isAgain
        ? worker.invokeRead('send_transaction', params)
        : worker.invoke('send_transaction', params));
    } catch (error) {
      if (!isAgain && (error instanceof WalletClosedException || error instanceof EngineStoppedException)) {
        throw error; // The engine never saw it.
      }
      throw new BroadcastUncertainException(`No answer to a Zano payment: ${error}`);
    }
  }

  /** What an engine doesn't know may be in a block that it hasn't read. */
  async #isHeld({ txId }: StoredPayment): Promise<boolean> {
    if (!this.#isFollowing) {
      throw new NetworkException('the last blocks may be missing');
    }
    return this.#isKnown(txId);
  }

  async #isKnown(txId: string): Promise<boolean> {
    try {
      return await this.#isThere(txId);
    } catch (error) {
      throw new BroadcastUncertainException(`Nobody knows whether the refusal of ${txId} is true: ${error}`);
    }
  }

  async #isThere(txId: string): Promise<boolean> {
    const { states } = await this.#statesOf([txId]);
    return states[0]?.state === 'pool' || states[0]?.state === 'block';
  }

  async #newsOf(payments: readonly StoredPayment[]): Promise<readonly PaymentNews<StoredPayment>[]> {
    const { height, states } = await this.#statesOf(payments.map(({ txId }) => txId));
    this.#height = height;
    return states.map(({ height: landedAt, state }) => {
      if (state !== 'block') {
        return { fate: state === 'void' ? 'void' : 'open' };
      }
      return { fate: height - landedAt >= finalDepth ? 'final' : 'landed', landedAt };
    });
  }

  async #statesOf(txIds: readonly string[]) {
    const reply = await this.#parts.worker.invokeRead('get_transaction_states', { tx_ids: txIds });
    return parseTransactionStates(reply, txIds);
  }

  /** Never rejects: the next look at the engine does it again. */
  #keepCoins(): Promise<void> {
    return this.#turns.take(async () => {
      this.#isKeepingDue = false;
      try {
        await this.#tellEngine(engineLimits.read);
      } catch (error) {
        this.#isKeepingDue = true;
        AppLogger.w(`Zano: the engine was not told what is under way: ${error}`);
      }
    });
  }

  /** The coins of what is under way are not spent again, and no others are kept back. What was given up must not arrive. */
  async #tellEngine(limitMs: number): Promise<void> {
    const { file } = this.#parts;
    const { all } = this.#payments;
    const underWay = all.filter(({ fate }) => fate === 'open' || fate === 'landed');
    const params = {
      tx_blobs: underWay.map(({ raw }) => raw),
      given_up_blobs: all.filter(({ fate }) => fate === 'failed').map(({ raw }) => raw),
    };
    const { tx_ids: known } = await this.#ask('keep_transactions', params, limitMs);
    const damaged = Array.isArray(known) ? underWay.filter(({ txId }) => !known.includes(txId)) : [];
    for (const { txId } of damaged) {
      AppLogger.w(`Zano: the record of ${txId} is damaged`);
      file.records().delete(txId);
    }
    if (damaged.length > 0) {
      await file.save();
    }
  }

  /** For what sends nothing, and can be given up. */
  #ask(method: string, params: JsonObject, limitMs: number): Promise<JsonObject> {
    return withTimeLimit(this.#parts.worker.invoke(method, params), limitMs, () => {
      throw new EngineUnresponsiveException(`The Zano engine is too busy for ${method}`);
    });
  }
}

import type {
  ZcashMempoolMessage,
  ZcashNoServer,
  ZcashPayment,
  ZcashPlan,
  ZcashSignedTransaction,
  ZcashTransactionDetails,
} from '#/platform/engines/zcash_calls';
import type { Cancel } from '#/toolkit/cancel';
import { parseZcashAddress } from '../../address/codecs/parse_zcash_address';
import { EngineUnresponsiveException, NetworkException } from '../../error/exceptions';
import { isDiskFull } from '../../error/is_disk_full';
import { SendBlockedException } from '../../error/send_blocked';
import {
  BroadcastUncertainException,
  InsufficientFundsException,
  TransactionException,
} from '../../error/transaction_errors';
import { AppLogger } from '../../utils/logger';
import { answerWithin, EngineTimeoutException } from '../engine/answer_within';
import { EngineStoppedException } from '../engine/engine_stopped_exception';
import { askDatabase, askEngine, askServer, complaintOf } from './ask_engine';
import { mapZcashPrepareError } from './map_zcash_prepare_error';
import type { ZcashApi } from './zcash_api';

/** Beyond it, people are told that nobody knows whether their payment left. */
const broadcastLimitMs = 60_000;
/** A slow phone takes minutes for a proof. A call that never ends must not keep the wallet from the chain for good. */
const workLimitMs = 5 * 60_000;
const endLimitMs = 5_000;

/** The network doesn't take the transaction. */
export class ZcashBroadcastRejected extends Error {
  override readonly name = 'ZcashBroadcastRejected';
}

interface OpenAccount {
  readonly api: ZcashApi;
  readonly account: number;
  readonly birthday: number;
  readonly unifiedAddress: string;
  readonly serverUrl: string;
  readonly isPractice: boolean;
}

/** One account that is open in an engine of its own. Errors name what failed. */
export class ZcashSession {
  readonly birthday: number;
  /** Its engine knows only practice coins. */
  readonly isPractice: boolean;
  /** The one that people are shown. */
  readonly unifiedAddress: string;
  /** The unified address and its receivers. Change can go to any of them. */
  readonly ownAddresses: ReadonlySet<string>;
  readonly #api: ZcashApi;
  readonly #account: number;
  /** Resolves when the engine ends without being told to. */
  readonly lost: Promise<void>;
  /** Given up, but a full disk doesn't let go of their notes. */
  readonly #lockingPlans = new Set<number>();
  #serverUrl: string;
  #isClosing = false;
  /** The last watch of the mempool. The next one begins when it has ended. */
  #mempool: Promise<void> = Promise.resolve();

  constructor({ account, api, birthday, isPractice, serverUrl, unifiedAddress }: OpenAccount) {
    this.#api = api;
    this.#account = account;
    this.#serverUrl = serverUrl;
    this.birthday = birthday;
    this.isPractice = isPractice;
    this.unifiedAddress = unifiedAddress;
    const receivers = Object.values(parseZcashAddress(unifiedAddress)?.receivers ?? {});
    this.ownAddresses = new Set([unifiedAddress, ...receivers.filter((address) => address !== null)]);
    this.lost = new Promise((resolve) => {
      void api.ended.then(() => this.#isClosing || resolve());
    });
  }

  get hasEnded(): boolean {
    return this.#api.hasEnded;
  }

  /** Later calls go there. */
  async bindServer(url: string): Promise<void> {
    if (url !== this.#serverUrl) {
      await askDatabase('server', this.#api.call('setServer', url));
      this.#serverUrl = url;
    }
  }

  /** Scans up to a height, or as far as it gets. `onProgress` gets heights, and null for a sign of life. */
  async scan(height: number, onProgress: (height: number | null) => void): Promise<void> {
    const unlisten = this.#api.onEvent((name, value) => {
      if (name === 'progress') {
        onProgress((value as number) || null);
      }
    });
    try {
      await askEngine(
        this.#api.call('scan', height),
        (complaint) => new NetworkException(`Zcash sync failed: ${complaint}`),
      );
    } finally {
      unlisten();
    }
  }

  /** Never rejects. */
  async cancelScan(): Promise<void> {
    await this.#api
      .call('cancelScan')
      .catch((error) => AppLogger.w(`Zcash: cancel_sync failed: ${complaintOf(error)}`));
  }

  /** Null before the first scan. */
  readonly scannedHeight = () => askDatabase('scan height unavailable', this.#api.call('scannedHeight'));
  readonly chainHeight = () => askServer('chain height', this.#api.call('chainHeight'));
  readonly balance = () => askDatabase('balance', this.#api.call('balance'));
  readonly viewingKey = () => askDatabase('viewing key', this.#api.call('viewingKey'));
  readonly isIronwoodActive = () => askServer('Ironwood status', this.#api.call('isIronwoodActive'));
  readonly migration = () => askDatabase('migration', this.#api.call('migration'));

  async notes() {
    const plans = [...this.#lockingPlans];
    this.#lockingPlans.clear(); // Those that fail again come back.
    for (const plan of plans) {
      await this.freePlan(plan).catch((error) => AppLogger.w(`Zcash: notes are still locked: ${error}`));
    }
    return askDatabase('notes', this.#api.call('notes'));
  }

  /** Newest first; those that wait to be mined before all others. */
  async transactions() {
    const rows = await askDatabase('history', this.#api.call('transactions'));
    const placeOf = (height: number) => (height < 1 ? Number.MAX_SAFE_INTEGER : height);
    return rows.toSorted(
      (one, other) => placeOf(other.height) - placeOf(one.height) || other.time - one.time,
    );
  }

  fetchTransactionDetails(): Promise<void> {
    return askServer('transaction details', this.#api.call('fetchTransactionDetails'), workLimitMs);
  }

  /** Null when the engine has none. */
  async transactionDetails(row: number): Promise<ZcashTransactionDetails | null> {
    try {
      return await askDatabase('transaction details', this.#api.call('transactionDetails', row));
    } catch (error) {
      if (error instanceof EngineUnresponsiveException) {
        throw error;
      }
      AppLogger.d(`Zcash: tx details for ${row} unavailable: ${complaintOf(error)}`);
      return null;
    }
  }

  /** Plans a payment. Its notes are locked until it is sent or freed. */
  async prepare(payment: ZcashPayment): Promise<ZcashPlan> {
    const planning = this.#api.call('prepare', { ...payment, memo: payment.memo || null });
    let answer: ZcashPlan | ZcashNoServer;
    try {
      answer = await askEngine(answerWithin(planning, workLimitMs), mapZcashPrepareError);
    } catch (error) {
      if (!(error instanceof InsufficientFundsException)) {
        await this.#giveUp(planning);
      }
      throw error;
    }
    if ('kind' in answer) {
      throw new NetworkException(`Could not build the transaction: ${answer.reason}`);
    }
    return answer;
  }

  /** Frees what a failed plan keeps. */
  async #giveUp(planning: Promise<ZcashPlan | ZcashNoServer>): Promise<void> {
    const log = (error: unknown) => AppLogger.w(`Zcash: notes of a failed plan are not free: ${error}`);
    // It may still come.
    planning.then((late) => ('id' in late ? this.freePlan(late.id).catch(log) : undefined)).catch(() => {});
    await answerWithin(this.releaseNoteLocks(), endLimitMs).catch(log);
  }

  sign(plan: number): Promise<ZcashSignedTransaction> {
    return askEngine(
      answerWithin(this.#api.call('sign', plan), workLimitMs),
      (complaint) => new TransactionException(`Signing failed: ${complaint}`),
    );
  }

  /**
   * Throws a `ZcashBroadcastRejected` when the network refuses it, a `NetworkException` or a `SendBlockedException` when it
   * never left, and a `BroadcastUncertainException` whenever it may have left.
   */
  async broadcast(expiryHeight: number, raw: Uint8Array): Promise<void> {
    const sent = answerWithin(this.#api.call('broadcast', expiryHeight, raw), broadcastLimitMs);
    const answer = await sent.catch((error) => {
      if (error instanceof EngineStoppedException) {
        throw error; // The engine never saw it.
      }
      const isLate =
        error instanceof EngineTimeoutException ||
        BroadcastUncertainException.looksLikeTimeout(complaintOf(error));
      throw new BroadcastUncertainException(
        `Broadcast ${isLate ? 'timed out' : 'broke off'}: ${complaintOf(error)}`,
      );
    });
    switch (answer.outcome) {
      case 'accepted':
        return;
      case 'refused':
        throw new ZcashBroadcastRejected(answer.reason.trim());
      case 'unsent':
        throw isDiskFull(answer.reason)
          ? new SendBlockedException(`Broadcast failed: ${answer.reason}`, 'unrecorded')
          : new NetworkException(`Broadcast failed: ${answer.reason}`);
    }
  }

  recordPending(height: number, txid: string): Promise<void> {
    return askDatabase('record pending', this.#api.call('storePending', height, txid));
  }

  async freePlan(plan: number): Promise<void> {
    try {
      await askDatabase('unlock notes', this.#api.call('freePlan', plan));
    } catch (error) {
      this.#lockingPlans.add(plan);
      throw error;
    }
  }

  /** Frees the notes of all plans that never left. */
  releaseNoteLocks(): Promise<void> {
    return askDatabase('unlock notes', this.#api.call('unlockNotes'));
  }

  /** Runs the next step of the migration. */
  stepMigration() {
    return answerWithin(this.#api.call('stepMigration'), workLimitMs).catch(
      (error) => ({ kind: 'error', message: complaintOf(error) }) as const,
    );
  }

  /** Watches what waits to be mined, until it is cancelled or ends by itself, with an error or without. */
  watchMempool(
    onMessage: (message: ZcashMempoolMessage) => void,
    onEnd: (error: NetworkException | null) => void,
  ): Cancel {
    let isCancelled = false;
    let isRunning = false;
    const watch = async () => {
      if (isCancelled) {
        return;
      }
      const unlisten = this.#api.onEvent((name, value) => {
        if (name === 'mempool' && !isCancelled) {
          onMessage(value as ZcashMempoolMessage);
        }
      });
      isRunning = true;
      const error = await this.#api.call('watchMempool').then(
        () => null,
        (reason) => new NetworkException(`Zcash mempool: ${complaintOf(reason)}`),
      );
      isRunning = false;
      unlisten();
      if (!isCancelled) {
        onEnd(error);
      }
    };
    this.#mempool = this.#mempool.then(watch);
    return () => {
      isCancelled = true;
      if (isRunning) {
        this.#api
          .call('cancelMempool')
          .catch((error) => AppLogger.d(`Zcash: mempool cancel failed: ${complaintOf(error)}`));
      }
    };
  }

  /** What the account gets or loses by a transaction of the mempool. Null: it is none of its own. */
  readonly mempoolTransaction = (message: Extract<ZcashMempoolMessage, { kind: 'transaction' }>) => {
    const amounts = message.amounts.filter(({ account }) => account === this.#account);
    const notes = message.notes.filter(({ account }) => account === this.#account);
    return amounts.length === 0
      ? null
      : {
          txid: message.txid.toLowerCase(),
          amount: amounts.reduce((sum, { amount }) => sum + amount, 0n),
          memo: notes.find(({ memo, value }) => value > 0n && memo !== '')?.memo ?? '',
          isSpend: notes.some(({ value }) => value < 0n),
        };
  };

  /** Ends an engine that doesn't answer any more, which `lost` tells. */
  abandon(): Promise<void> {
    return this.#api.stop();
  }

  /** Saves the database and ends the engine. Never rejects. */
  async close(): Promise<void> {
    this.#isClosing = true;
    await answerWithin(this.#api.call('closeDatabase'), endLimitMs).catch((error) =>
      AppLogger.d(`Zcash: the database did not close: ${complaintOf(error)}`),
    );
    await this.#api.stop();
  }
}

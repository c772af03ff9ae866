import type { AppLifecycle } from '#/platform/lifecycle/app_lifecycle';
import type { Cancel } from '#/toolkit/cancel';
import { token } from '#/toolkit/locator';
import type { SnackBars } from '#/toolkit/overlays/snack_bars';
import { startTimer } from '#/toolkit/timers';
import { Turns } from '#/toolkit/turns';
import { AppException } from '../error/exceptions';
import { BroadcastUncertainException, TransactionException } from '../error/transaction_errors';
import type { ActiveProfile } from '../profile/active_profile';
import type { ScreenSession } from '../session/screen_session';
import { AppLogger } from '../utils/logger';
import type { PendingTransaction } from '../wallet/pending_transaction';
import { bindToProfile } from './bind_to_profile';
import type { PaymentOutcome } from './payment_outcome';
import type { UnfinishedPaymentStore } from './unfinished_payment_store';

/** An engine that breaks off leaves a doubt, and the screen goes with its session before anybody has read that there. */
const readingMs = 5_000;

/** Writes down what no chain tells later. `hasLeft` is false when nobody has answered the payment. */
export type RecordPayment = (txId: string, hasLeft: boolean) => Promise<void>;

interface PaymentServices {
  readonly lifecycle: AppLifecycle;
  readonly profile: ActiveProfile;
  readonly snackBars: Pick<SnackBars, 'show'>;
  readonly unfinished: UnfinishedPaymentStore;
}

interface Staged {
  readonly transaction: PendingTransaction;
  /** From the user's yes until a refusal. */
  sending: Promise<PaymentOutcome> | null;
}

/**
 * The one way by which money leaves the open wallet, whatever it pays for. A screen has one of these, builds with it what
 * the user is to confirm, and sends that:
 *
 *     const transaction = await payment.build(() => wallet.buildStake(order));
 *     // … the user says yes …
 *     const outcome = await payment.send((txId) => notes.save(txId, note));
 *
 * - The wallet keeps coins back for what is built, so each transaction ends before the next is built.
 * - What was confirmed leaves once, however often it is tapped, and only in the session in which it was built.
 * - What a lock, a switch or the end of the app cuts short is told when the wallet opens again.
 */
export class Payment {
  readonly session: ScreenSession;
  readonly #services: PaymentServices;
  readonly #inItsProfile: ReturnType<typeof bindToProfile>;
  readonly #turns = new Turns();
  #attempt = 0;
  #staged: Staged | null = null;
  #cancelSession: Cancel = () => {};
  #sendings = 0;
  #isUnsent = true;

  constructor(session: ScreenSession, services: PaymentServices) {
    this.session = session;
    this.#services = services;
    this.#inItsProfile = bindToProfile(services.profile);
  }

  /** What was built last. It stays when it was sent. */
  get transaction(): PendingTransaction | null {
    return this.#staged?.transaction ?? null;
  }

  /** Nothing of the last try to send has left, for sure. Also known when the session has ended meanwhile. */
  get isUnsent(): boolean {
    return this.#isUnsent;
  }

  /** The user is asked to confirm it, or it is leaving, also when the screen has gone. */
  get isUnderWay(): boolean {
    return this.session.isOpen && (this.#sendings > 0 || this.#staged?.sending === null);
  }

  /** Frees the last one and builds the next. Null when it was given up meanwhile. Throws what `make` throws. */
  build<Transaction extends PendingTransaction>(
    make: () => Promise<Transaction>,
  ): Promise<Transaction | null> {
    const isWanted = this.discard();
    this.#cancelSession = this.session.onEnd(() => this.discard());
    return this.#turns.take(async () => {
      if (!isWanted()) {
        return null;
      }
      let transaction: Transaction;
      try {
        transaction = await make();
      } catch (error) {
        if (isWanted()) {
          throw error;
        }
        return null;
      }
      if (!isWanted()) {
        await transaction.discard();
        return null;
      }
      this.#staged = { transaction, sending: null };
      return transaction;
    });
  }

  /**
   * Sends what was built. Whoever calls it again gets the same outcome; only what was refused is sent anew.
   *
   * `record` gets the id of what has left, or may have. It writes into the stores of the profile in which the payment
   * began, also when that one is loaded again much later.
   */
  async send(record: RecordPayment = async () => {}): Promise<PaymentOutcome> {
    const staged = this.#staged;
    if (!staged) {
      return { kind: 'refused', error: new TransactionException('There is nothing to send') };
    }
    staged.sending ??= this.#send(staged, record);
    this.#sendings += 1;
    try {
      return await staged.sending;
    } finally {
      this.#sendings -= 1;
    }
  }

  /**
   * Gives up what is there or on its way to be built. What was confirmed still leaves. The result tells whether nobody has
   * built or discarded anything since, for whoever has to wait before they build.
   */
  discard(): () => boolean {
    this.#attempt += 1;
    const attempt = this.#attempt;
    const staged = this.#staged;
    this.#staged = null;
    this.#cancelSession();
    if (staged) {
      const { sending, transaction } = staged;
      // At once, because the wallet may be about to close.
      const ended =
        sending && this.session.isOpen ? sending.then(() => transaction.discard()) : transaction.discard();
      void this.#turns.take(() => ended);
    }
    return () => attempt === this.#attempt && this.session.isActive;
  }

  /** Resolves once nothing is kept back any more for what was given up. */
  released(): Promise<void> {
    return this.#turns.settled();
  }

  /** The screen goes. */
  leave(): void {
    this.session.leave();
    this.discard();
  }

  /** What became of it, for those who left the screen meanwhile. Who is still there reads it there. */
  tellWhoLeft(message: string): void {
    if (this.session.isOpen && !this.session.isActive) {
      this.#services.snackBars.show(message);
    }
  }

  async #send(staged: Staged, record: RecordPayment): Promise<PaymentOutcome> {
    const { session } = this;
    const { unfinished } = this.#services;
    await unfinished.begin(session.walletId);
    this.#isUnsent = !session.isOpen;
    if (this.#isUnsent) {
      return { kind: 'cutShort' };
    }
    const outcome = await commit(staged.transaction);
    this.#isUnsent = outcome.kind === 'refused';
    const recorded = this.#record(record, outcome);
    if (session.isOpen) {
      await recorded; // Else its profile may come back much later, or never.
    }
    if (!session.isOpen) {
      return { kind: 'cutShort' };
    }
    if (outcome.kind === 'refused') {
      staged.sending = null;
    }
    const endTold = () => session.isOpen && void unfinished.end(session.walletId);
    if (outcome.kind === 'unclear' || !this.#isInSight) {
      this.#onceInSight(() => startTimer(readingMs, endTold));
    } else {
      endTold();
    }
    return outcome;
  }

  get #isInSight(): boolean {
    const { state } = this.#services.lifecycle;
    return state === 'resumed' || state === 'inactive';
  }

  /** Whoever has gone to another app reads nothing here, and the way back may lead to the lock screen. */
  #onceInSight(work: () => void): void {
    if (this.#isInSight) {
      work();
      return;
    }
    const cancel = this.#services.lifecycle.observe(() => {
      if (this.#isInSight) {
        cancel();
        work();
      }
    });
  }

  /** Never fails: an error told after the payment would make people pay again. */
  async #record(record: RecordPayment, outcome: PaymentOutcome): Promise<void> {
    const txId = outcome.kind === 'unclear' ? outcome.error.txId : outcome.kind === 'sent' && outcome.txId;
    if (txId) {
      await this.#inItsProfile(() => record(txId, outcome.kind === 'sent')).catch((error) =>
        AppLogger.w(`A payment that was sent could not be written down: ${error}`),
      );
    }
  }
}

async function commit(transaction: PendingTransaction): Promise<PaymentOutcome> {
  try {
    return { kind: 'sent', txId: await transaction.commit() };
  } catch (error) {
    if (error instanceof BroadcastUncertainException) {
      return { kind: 'unclear', error };
    }
    const isTimeout =
      !(error instanceof AppException) && BroadcastUncertainException.looksLikeTimeout(`${error}`);
    return isTimeout
      ? { kind: 'unclear', error: new BroadcastUncertainException(`${error}`) }
      : { kind: 'refused', error };
  }
}

/** For one screen of the open wallet: the session that it begins in, unless it has one already. */
export const paymentToken = token<Payment, ScreenSession | undefined>('Payment');

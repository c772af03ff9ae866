import type { DeviceClock } from '#/platform/clock/device_clock';
import { equals } from '#/toolkit/equality';
import { delay, startTimer } from '#/toolkit/timers';
import type { AssetBalance } from '../../assets/asset_balance';
import { nativeAsset } from '../../assets/native_asset';
import type { CoinType } from '../../coins/coin_type';
import { NetworkException, WalletClosedException } from '../../error/exceptions';
import { isOutOfReach } from '../../error/is_out_of_reach';
import { SendBlockedException } from '../../error/send_blocked';
import {
  ArrivedPaymentException,
  BroadcastUncertainException,
  OutdatedTransactionException,
  RepeatedPaymentException,
  TransactionException,
} from '../../error/transaction_errors';
import { AppLogger } from '../../utils/logger';
import { confirmationThresholdFor } from '../confirmation_threshold';
import type { WalletTransfer } from '../wallet_transfer';
import {
  isAskedFor,
  isForOther,
  isLate,
  isSameOrder,
  keptMs,
  keyIn,
  missedMs,
  type PaymentFate,
  type PaymentNews,
  type PaymentStanding,
  type PaymentUnderWay,
  payeeIn,
} from './payment_under_way';

const dayMs = 86_400_000;
/** What a network keeps is brought back to its mind at times, and what it doesn't keep all the time. */
const keptPushMs = 60_000;
const pushMs = 2_000;
/** For whoever waits until it has landed. */
const lookMs = 400;
const longestLookMs = 90_000;
/** Long enough to read "Sent!". */
const readingMs = 2_000;

/** Where a wallet keeps its records. */
export interface PaymentBook<Payment extends PaymentUnderWay> {
  isClosed(): boolean;
  /** By id, in the order in which they left. Not for a closed wallet. */
  records(): Map<string, Payment>;
  /** Writes them down. Rejects when that fails, or the wallet is closed. */
  save(): Promise<void>;
  /** Its row in the activity. Null: it has none before the history lists it. */
  rowOf(payment: Payment): WalletTransfer | null;
}

/** What differs between chains. */
export interface PaymentChain<Payment extends PaymentUnderWay> {
  readonly coin: CoinType;
  readonly clock: DeviceClock;
  readonly book: PaymentBook<Payment>;
  /**
   * Hands over the payment, always as the same bytes. Gives whether the network keeps it until it is mined. Throws a
   * `BroadcastUncertainException` whenever it may have left, and anything else only when it surely hasn't. `isAgain`: the
   * wallet does it by itself.
   */
  readonly handOver: (payment: Payment, isAgain: boolean) => Promise<boolean>;
  /** One for each payment. Throws when nobody can tell. */
  readonly newsOf: (payments: readonly Payment[]) => Promise<readonly PaymentNews<Payment>[]>;
  /**
   * Whether the network has a payment that is in no block. One that it doesn't have after its time is given up, and the next
   * one excludes it. Null: another one stands in its place, and the chain is about to tell what became of it. Left out: the
   * chain itself ends what is late.
   */
  readonly isHeld?: (payment: Payment) => Promise<boolean | null>;
  /** Whether a payment that was refused waits for its block after all. Left out: `newsOf` tells it soon enough. */
  readonly isPassedOn?: (payment: Payment) => Promise<boolean>;
  /** For so long after its signature, no node is believed that a payment can't arrive any more. */
  readonly shortestLifeMsOf?: (payment: Payment) => number;
  /**
   * The transaction by which another device has paid the payee of a failed payment with the same coins, as who raises a fee
   * does. Null: there is none.
   */
  readonly replacedBy?: (payment: Payment) => string | null;
  /** Of two payments the chain can take one alone, so `admit` leaves it to the caller to exclude what nobody has. */
  readonly excludesRivals?: boolean;
  /** Each payment lands or is void in the end, so no refusal ends one: the network refuses what it had long ago, too. */
  readonly endsAll?: boolean;
  /** The block whose balances the wallet has. 0: nobody knows. */
  readonly readAt?: () => number;
  /** Nobody undoes a block that has so many above it. Left out: what has failed in a block stays so. */
  readonly finalDepth?: number;
  /** Rows and balances are others now. */
  readonly onNews: () => void;
  /** A block has it now, also one that failed there. */
  readonly onSettled?: (payment: Payment) => void;
}

/** What is known only while the wallet is open. */
interface Notes {
  /** By the clock that only grows. */
  seenAt: number;
  /** The question whose answer its record has. */
  toldIn: number;
  /** The answer. Its record can be gone by then. */
  fate: PaymentFate;
  pushedAt: number | null;
  /** Ends when it has been sent again. Null: it isn't being sent. */
  push: Promise<boolean> | null;
  /** Since when the network doesn't have it, though it is late. */
  missedAt: number | null;
  isKept: boolean;
  /** It is handed over for the first time. Once refused, it must not leave by another way. */
  isLeaving: boolean;
  /** Whoever sent it still waits for its end. */
  isAwaited: boolean;
  isListed: boolean;
  /** Whoever was in doubt has read that it arrived. */
  isTold: boolean;
}

/**
 * The one place that knows what has left a wallet, so that nobody pays twice and the activity tells the truth:
 *
 * - A payment is on the disk before it leaves, and stays there until the history lists it for good or it can't arrive.
 * - Until then the same bytes are sent again, but for those that nobody has when their time is over. Only a chain's "void"
 *   allows another signature for the same order.
 * - Whoever was told that a payment is unclear and orders it again is told first what became of it. So is whoever pays for the
 *   same thing again.
 * - Whoever was told that it was sent sees a failed payment when it can't arrive any more.
 */
export class PaymentsUnderWay<Payment extends PaymentUnderWay> {
  readonly #chain: PaymentChain<Payment>;
  readonly #notes = new Map<string, Notes>();
  /** How often the chain was asked. */
  #questions = 0;

  constructor(chain: PaymentChain<Payment>) {
    this.#chain = chain;
  }

  /** In the order in which they left. */
  get all(): readonly Payment[] {
    return [...this.#chain.book.records().values()];
  }

  /** What became of the payment for something. Null: none is known, or it was long ago. */
  whatBecameOf(paysFor: string): PaymentStanding | null {
    if (this.#chain.book.isClosed()) {
      return { kind: 'leaving', txId: '' }; // Nobody can tell.
    }
    const payments = this.all.filter(({ isRefused, order }) => !isRefused && keyIn(order) === paysFor);
    // The next order of the same bill can have taken its place: that leaves this one unpaid.
    const payment = payments.findLast((one) => !this.#hasFailed(one, 'order')) ?? payments.at(-1);
    if (!payment) {
      return null;
    }
    if (this.#hasFailed(payment, 'order')) {
      return { kind: 'unsent', txId: '', ...(payment.landedAt !== null && { hasFailedOnChain: true }) };
    }
    const { fate, isUnclear } = payment;
    const txId = this.#replacementOf(payment, 'order') ?? payment.txId;
    const { isAwaited, isKept, isLeaving } = this.#notesOf(payment.txId);
    if (fate !== 'open' || !isUnclear || isKept) {
      return { kind: 'sent', txId };
    }
    // It can still be refused, and whoever had its id written down by then would take it for sent.
    return { kind: 'leaving', txId: isLeaving || isAwaited ? '' : txId };
  }

  /** Another payment has taken its place, or nobody wants it. `replacedBy`: that one pays the same. */
  async giveUp({ txId }: PaymentUnderWay, replacedBy?: string): Promise<void> {
    const payment = this.#recordOf(txId);
    if (payment?.fate === 'open') {
      for (const earlier of this.all.filter((one) => replacedBy && one.replacedBy === txId)) {
        this.#change(earlier.txId, { replacedBy });
      }
      this.#end({ ...payment, replacedBy });
      await this.#save();
    }
  }

  /** The rows that the history lacks, the newest first. */
  get rows(): readonly WalletTransfer[] {
    const unlisted = this.all.filter(({ txId }) => !this.#notesOf(txId).isListed);
    return unlisted.reverse().flatMap((payment) => this.#rowOf(payment) ?? []);
  }

  /** The balances without what has left since they were read. */
  without(balances: ReadonlyMap<string, AssetBalance>): ReadonlyMap<string, AssetBalance> {
    const { coin, readAt = () => 0 } = this.#chain;
    const left = new Map(balances);
    const take = (id: string, amount: bigint) => {
      const balance = left.get(id);
      if (balance) {
        const total = balance.total > amount ? balance.total - amount : 0n;
        left.set(id, balance.copyWith({ total, unlocked: total }));
      }
    };
    const isShown = ({ fate, landedAt }: Payment) =>
      landedAt === null ? fate === 'failed' : landedAt <= (readAt() || landedAt);
    for (const payment of this.all.filter((one) => !isShown(one))) {
      const row = this.#rowOf(payment);
      take(row?.assetId ?? '', row?.amount ?? 0n);
      take(nativeAsset(coin).id, row?.feeAtomic ?? 0n);
    }
    return left;
  }

  /** The history has these transactions now. */
  onListed(txIds: ReadonlySet<string>): void {
    const now = this.#chain.clock.now();
    const ended = this.all.filter((payment) => {
      const { fate, landedAt, sentAt, txId } = payment;
      const notes = this.#notesOf(txId);
      // After its block was undone, a history can list it for a while, and then no longer.
      notes.isListed = txIds.has(txId) || (notes.isListed && landedAt !== null);
      const isDone = (notes.isListed && !isAskedFor(payment)) || now - sentAt >= keptMs(payment);
      return isDone && (fate === 'final' || (fate === 'failed' && !this.#canFailureEnd(payment)));
    });
    // Without those that took their place, others would pass for unsent.
    const needed = this.all.filter((one) => !ended.includes(one)).map((one) => this.#replacementOf(one));
    const over = ended.filter(({ txId }) => !needed.includes(txId));
    for (const { txId } of over) {
      this.#chain.book.records().delete(txId);
    }
    if (over.length > 0) {
      void this.#save();
    }
  }

  /** Finds out what became of all: now, and not at the next pass. */
  async refresh(): Promise<void> {
    for (const { txId } of this.all) {
      this.#notesOf(txId).pushedAt = null;
    }
    if (await this.#look()) {
      this.#chain.onNews();
    }
  }

  /**
   * Comes before a payment is built. Throws when the same was ordered before and its sender doesn't know the end, and when
   * the same thing was paid for. Gives the earlier one when nobody has it, and the chain can exclude it.
   */
  async admit(order: string): Promise<Payment | null> {
    await this.takeBack(order);
    await this.refresh();
    const earlier = this.#ensureNoneInDoubt(order);
    if (!earlier) {
      const told = this.#doubtsAbout(order);
      for (const { txId } of told) {
        this.#change(txId, { isUnclear: false });
      }
      if (told.length > 0) {
        await this.#save();
      }
    }
    return earlier;
  }

  /** Its sender was told that it was sent. If that turns out to be wrong, they have to see it. */
  noteTold({ txId }: PaymentUnderWay): void {
    this.#change(txId, { isUnclear: false, isBeingRead: true });
    startTimer(readingMs, () => {
      if (this.#recordOf(txId)) {
        this.#change(txId, { isBeingRead: undefined });
        void this.#save();
      }
    });
  }

  /**
   * Gives the id once the network has the payment. Throws a `BroadcastUncertainException` whenever it may have.
   * `isAgain`: its sender has read of the earlier ones, and wants it all the same.
   */
  async send(payment: Payment, isAgain = false): Promise<string> {
    const notes = this.#notesOf(payment.txId);
    // One that was given up can leave again as the same bytes.
    Object.assign(notes, { isLeaving: true, missedAt: null, seenAt: this.#chain.clock.elapsed() });
    try {
      return await this.#send(payment, isAgain);
    } finally {
      notes.isLeaving = false;
      this.#chain.onNews();
    }
  }

  /**
   * For a pass, which has read the balances: finds out what became of all, and sends again what is in no block. When
   * anything changed, the balances are read again. One payment that nobody can tell about doesn't keep the wallet from the
   * chain.
   */
  async follow(readBalances?: () => Promise<void>): Promise<boolean> {
    const hasChanged = await this.#look();
    if (hasChanged) {
      await readBalances?.();
    }
    return hasChanged;
  }

  /**
   * Some machine can have what the others refused and didn't know. Once they know it, it counts as one in doubt. Gives those
   * that do from now on.
   */
  async takeBack(order: string): Promise<readonly Payment[]> {
    const { isPassedOn, onNews } = this.#chain;
    const refused = this.all.filter((one) => one.isRefused && one.isUnclear && isSameOrder(one.order, order));
    // All at once: people can have tried many times, and nodes are slow.
    const isThere = await Promise.all(refused.map((payment) => isPassedOn?.(payment)));
    const back = refused.filter(
      (payment, place) => isThere[place] && this.#recordOf(payment.txId) === payment,
    );
    for (const { txId } of back) {
      this.#change(txId, { fate: 'open', isRefused: undefined });
    }
    if (back.length > 0) {
      await this.#save();
      onNews();
    }
    return back;
  }

  /**
   * Throws when somebody ordered the same and doesn't know the end. Gives the payment when nobody has it, and the chain can
   * exclude it. `ownId` is no other order.
   */
  #ensureNoneInDoubt(order: string, ownId = ''): Payment | null {
    const doubtful = this.#doubtsAbout(order).filter(({ txId }) => txId !== ownId);
    const open = doubtful.findLast(({ fate, txId }) => fate === 'open' && !this.#notesOf(txId).isKept);
    if (open) {
      if (this.#chain.excludesRivals) {
        return open;
      }
      throw new RepeatedPaymentException(`${open.txId} may still arrive`, isForOther(open.order, order));
    }
    // Several can have been tried before one arrived.
    const arrived = doubtful.map((one) => {
      const txId = this.#replacementOf(one) ?? one.txId;
      return { txId, order: this.#recordOf(txId)?.order ?? one.order };
    });
    const news = arrived.findLast(({ txId }) => !this.#notesOf(txId).isTold);
    if (news) {
      // The disk doesn't learn of it: an app that ends now has told nobody.
      this.#notesOf(news.txId).isTold = true;
      throw new ArrivedPaymentException(news.txId, isForOther(news.order, order));
    }
    return null;
  }

  /**
   * One that has failed stays unclear, because some chains take that back. Nobody pays for one thing twice unasked, also who
   * has paid its payee by hand.
   */
  #doubtsAbout(order: string): readonly Payment[] {
    const key = keyIn(order);
    return this.all.filter(
      (one) =>
        !this.#hasFailed(one) &&
        isSameOrder(one.order, order) &&
        (one.isUnclear || (key !== '' && ['', key].includes(keyIn(one.order)))),
    );
  }

  /** By which the same order or bill was paid all the same, so that nobody must be asked to pay again. */
  #replacementOf(payment: Payment, what: 'order' | 'bill' = 'bill'): string | null {
    if (payment.fate !== 'failed') {
      return payment.arrivedAs ?? null;
    }
    // Of the two either can arrive.
    const isOther = ({ fate, order, replacedBy, txId }: Payment) =>
      fate !== 'failed' &&
      (txId === payment.replacedBy || replacedBy === payment.txId) &&
      (what === 'bill' || !isForOther(order, payment.order));
    return this.all.find(isOther)?.txId ?? this.#chain.replacedBy?.(payment) ?? null;
  }

  /** Nothing was paid for the same order or bill. */
  #hasFailed(payment: Payment, what?: 'order' | 'bill'): boolean {
    return payment.fate === 'failed' && this.#replacementOf(payment, what) === null;
  }

  async #send(payment: Payment, isAgain: boolean): Promise<string> {
    const { book, handOver } = this.#chain;
    const { order, txId } = payment;
    if (!isAgain) {
      this.#ensureNoneInDoubt(order, txId); // Two can have been built at once, before either left.
    }
    const earlier = this.#recordOf(txId) ?? null;
    const refusal = await this.#record(txId, payment);
    if (refusal !== null) {
      if (book.isClosed()) {
        throw new WalletClosedException('The wallet closed before the payment left');
      }
      const reason = isOutOfReach(refusal) ? 'outOfReach' : 'unrecorded';
      throw new SendBlockedException('The payment could not be written down', reason);
    }
    try {
      // Last, because the device can sleep during each wait.
      if (this.isLate(payment)) {
        throw new OutdatedTransactionException(`What ${txId} is for has ended`);
      }
      const isKept = await handOver(payment, false);
      this.#notePush(txId, isKept);
      if (isKept) {
        this.noteTold(payment);
      }
      for (const refused of this.all.filter(({ isRefused }) => isRefused)) {
        if (isSameOrder(refused.order, order)) {
          this.#change(refused.txId, { isUnclear: false, replacedBy: refused.replacedBy ?? txId });
        } else if (payeeIn(refused.order) === payeeIn(order)) {
          this.#change(refused.txId, { isUnclear: false }); // Its sender knows what the payee got in its place.
        }
      }
      void this.#save();
      return txId;
    } catch (error) {
      if (error instanceof BroadcastUncertainException) {
        throw new BroadcastUncertainException(error.message, txId);
      }
      const canArrive =
        order !== '' &&
        error instanceof TransactionException &&
        !(error instanceof OutdatedTransactionException);
      // The same bytes can have got somewhere at an earlier try, of which this one tells nothing.
      const rest = canArrive ? { ...payment, fate: 'failed' as const, isRefused: true } : earlier;
      // What stays on the disk as it was is sent again at the next opening.
      if (!book.isClosed() && (await this.#record(txId, rest)) === null) {
        throw error;
      }
      throw new BroadcastUncertainException(`${txId} may still leave: ${error}`, txId);
    }
  }

  async #look(): Promise<boolean> {
    const payments = this.all.filter(
      (one) =>
        (one.fate === 'open' || one.fate === 'landed' || this.#isGivenUp(one) || this.#canFailureEnd(one)) &&
        !this.#notesOf(one.txId).isLeaving,
    );
    try {
      return payments.length > 0 && (await this.#ask(payments));
    } catch (error) {
      this.#log(`nobody can tell what became of the last payments: ${error}`);
      return false;
    }
  }

  /** Nobody waits for it any more. By either clock: a user can set one back, and the other begins anew with each opening. */
  isLate(payment: PaymentUnderWay): boolean {
    const { clock } = this.#chain;
    const age = clock.elapsed() - this.#notesOf(payment.txId).seenAt;
    return [clock.now(), payment.sentAt + age].some((now) => isLate(payment, now));
  }

  /** Looks again and again until it has landed, failed, or can't arrive any more. */
  async untilSettled(payment: Payment): Promise<PaymentFate> {
    const notes = this.#notesOf(payment.txId);
    notes.isAwaited = true;
    try {
      return await this.#untilSettled(payment);
    } finally {
      notes.isAwaited = false;
    }
  }

  async #untilSettled(payment: Payment): Promise<PaymentFate> {
    const { book, clock } = this.#chain;
    const { txId } = payment;
    const start = clock.elapsed();
    for (;;) {
      await delay(lookMs);
      if (book.isClosed()) {
        throw new BroadcastUncertainException(`The wallet closed with ${txId} in flight`, txId);
      }
      let trouble: unknown = 'it has neither landed nor expired';
      try {
        await this.#ask([payment]);
        const { fate } = book.records().get(txId) ?? this.#notesOf(txId);
        if (fate !== 'open') {
          this.noteTold(payment);
          return fate;
        }
      } catch (error) {
        trouble = error;
      }
      if (clock.elapsed() - start >= longestLookMs) {
        throw new BroadcastUncertainException(`Nobody knows what became of ${txId}: ${trouble}`, txId);
      }
    }
  }

  /** Finds out what became of them, and gives whether anything has changed. */
  async #ask(payments: readonly Payment[]): Promise<boolean> {
    const { book, clock, newsOf, onSettled } = this.#chain;
    this.#questions += 1;
    const question = this.#questions;
    const news = await newsOf(payments);
    let hasChanged = false;
    let isNoted = true;
    for (const [place, { txId }] of payments.entries()) {
      const payment = this.#recordOf(txId);
      const told = news[place];
      const notes = this.#notesOf(txId);
      if (!payment || !told || notes.isLeaving || notes.toldIn > question) {
        await notes.push; // Who asked later knows better, once that has ended.
        continue;
      }
      notes.toldIn = question;
      const fate = this.#believed(payment, told.fate);
      const isGivenUp = this.#isGivenUp(payment);
      if (isGivenUp && (fate === 'open' || (fate === 'void' && !payment.isRefused))) {
        continue;
      }
      if (fate === 'open' && this.#isPaidAgain(payment)) {
        continue; // Nobody wants it any more, so the wallet doesn't send it again.
      }
      notes.fate = fate;
      if (fate !== payment.fate) {
        this.#log(`${txId} is ${fate}`);
        hasChanged = true;
      }
      if (fate === 'void') {
        this.#end(payment);
        continue;
      }
      // Whoever was away for long, and in doubt, is told all the same.
      const comesLate = payment.fate === 'open' && fate !== 'open' && clock.now() - payment.sentAt >= dayMs;
      const sentAt = comesLate ? clock.now() : payment.sentAt;
      // Whoever read that it failed may order it again.
      const isUnclear = payment.isUnclear || (payment.fate === 'failed' && fate !== 'failed');
      const current = {
        ...payment,
        landedAt: null,
        arrivedAs: undefined,
        isRefused: undefined,
        ...told,
        fate,
        sentAt,
        isUnclear,
      };
      book.records().set(txId, current);
      isNoted &&= Object.entries(told).every(
        ([name, value]) => name === 'fate' || equals(value, payment[name as keyof Payment]),
      );
      if (fate === 'open') {
        if (payment.fate !== 'open') {
          // The network has undone its block, or forgotten it.
          Object.assign(notes, { isListed: false, isKept: false, pushedAt: null });
        }
        if (await this.#isOver(current)) {
          await this.giveUp(payment);
          hasChanged = true;
        }
      } else if (payment.fate === 'open') {
        onSettled?.(current);
      }
    }
    if (hasChanged || !isNoted) {
      await this.#save();
    }
    return hasChanged;
  }

  /** Whether nothing will come of one that is in no block. Until then it is sent again. */
  async #isOver(payment: Payment): Promise<boolean> {
    const { clock, endsAll } = this.#chain;
    if (this.isLate(payment)) {
      return this.#isMissed(payment);
    }
    const notes = this.#notesOf(payment.txId);
    notes.push ??= this.#push(payment).finally(() => {
      notes.push = null;
    });
    const isRefused = await notes.push;
    return isRefused && !endsAll && clock.now() - payment.sentAt >= dayMs; // Nothing else would ever end it.
  }

  /** Whether the network hasn't had it for a while. */
  async #isMissed(payment: Payment): Promise<boolean> {
    const { clock, isHeld } = this.#chain;
    const notes = this.#notesOf(payment.txId);
    const isThere = await isHeld?.(payment).catch((error) =>
      this.#log(`${payment.txId} not found: ${error}`),
    );
    notes.isKept = isThere === undefined ? notes.isKept : isThere === true;
    notes.missedAt = isThere === false ? (notes.missedAt ?? clock.elapsed()) : null;
    return notes.missedAt !== null && clock.elapsed() - notes.missedAt >= missedMs;
  }

  /** It was refused or given up, and can arrive all the same: some machines of the network may have it. */
  #isGivenUp({ fate, isRefused, landedAt }: Payment): boolean {
    return (isRefused || this.#chain.isHeld !== undefined) && fate === 'failed' && landedAt === null;
  }

  /** It has failed in a block that can still be undone, and may arrive after that. */
  #canFailureEnd({ fate, landedAt }: Payment): boolean {
    const { finalDepth = 0, readAt = () => 0 } = this.#chain;
    return fate === 'failed' && landedAt !== null && finalDepth > 0 && readAt() < landedAt + finalDepth;
  }

  /** Whoever read that it failed has ordered the same again. */
  #isPaidAgain({ fate, order, txId }: Payment): boolean {
    const { all } = this;
    const later = all.slice(all.findIndex((one) => one.txId === txId) + 1); // By no clock: users set it back.
    return fate === 'failed' && later.some((one) => one.fate !== 'failed' && isSameOrder(one.order, order));
  }

  /** It can't arrive any more. Only who waits for it reads that there, all others in the activity. */
  #end(payment: Payment): void {
    const records = this.#chain.book.records();
    const { isRefused, isUnclear, order, txId } = payment;
    const notes = this.#notesOf(txId);
    this.#questions += 1;
    notes.toldIn = this.#questions; // Answers that are still on their way know nothing of it.
    if (isRefused || (isUnclear && (order === '' || notes.isAwaited))) {
      records.delete(txId);
    } else {
      const sentAt = this.#chain.clock.now(); // Its row stays for a week from now.
      records.set(txId, { ...payment, fate: 'failed', landedAt: null, isUnclear: false, sentAt });
    }
  }

  #notesOf(txId: string): Notes {
    const known = this.#notes.get(txId);
    if (known) {
      return known;
    }
    const seenAt = this.#chain.clock.elapsed();
    const notes: Notes = {
      seenAt,
      toldIn: 0,
      fate: 'open',
      pushedAt: null,
      push: null,
      missedAt: null,
      isKept: false,
      isLeaving: false,
      isAwaited: false,
      isListed: false,
      isTold: false,
    };
    this.#notes.set(txId, notes);
    return notes;
  }

  #rowOf(payment: Payment): WalletTransfer | null {
    const { book, coin, readAt = () => 0 } = this.#chain;
    const { fate, landedAt } = payment;
    const native = nativeAsset(coin);
    if (payment.isRefused || this.#replacementOf(payment) !== null) {
      return null; // Its sender knows, or the one that took its place has a row.
    }
    const confirmations = landedAt === null ? 0 : Math.max(readAt() - landedAt + 1, 1);
    const row = book.rowOf(payment)?.copyWith({ confirmations }) ?? null;
    if (fate !== 'failed' || !row) {
      return row;
    }
    // Nobody waits for what was never sent, and its row says what was ordered.
    return landedAt === null
      ? row.copyWith({ purpose: 'failed', feeAtomic: 0n, confirmations: confirmationThresholdFor(native) })
      : row.copyWith({ purpose: 'failed', assetId: native.id, amount: 0n });
  }

  /** A node that is far ahead, or lies, would have the next signature pay a second time. */
  #believed(payment: Payment, fate: PaymentFate): PaymentFate {
    const { clock, shortestLifeMsOf = () => 0 } = this.#chain;
    const { sentAt, txId } = payment;
    // By either clock: one can be changed, and the other begins anew with each opening.
    const age = Math.max(clock.elapsed() - this.#notesOf(txId).seenAt, clock.now() - sentAt);
    return fate === 'void' && age < shortestLifeMsOf(payment) ? 'open' : fate;
  }

  /** Gives whether the network doesn't take it. */
  async #push(payment: Payment): Promise<boolean> {
    const { clock, handOver } = this.#chain;
    const { isKept, pushedAt } = this.#notesOf(payment.txId);
    if (pushedAt !== null && clock.elapsed() - pushedAt < (isKept ? keptPushMs : pushMs)) {
      return false;
    }
    try {
      this.#notePush(payment.txId, await handOver(payment, true));
      return false;
    } catch (error) {
      // Also a refusal proves nothing yet: the network refuses what it has already.
      this.#notePush(payment.txId, false);
      this.#log(`${payment.txId} was sent again: ${error}`);
      return !(error instanceof BroadcastUncertainException || error instanceof NetworkException);
    }
  }

  #notePush(txId: string, isKept: boolean): void {
    Object.assign(this.#notesOf(txId), { isKept, pushedAt: this.#chain.clock.elapsed() });
  }

  /** Gives null once the disk has it so too, or its refusal: then everything is as it was. Null takes the record away. */
  async #record(txId: string, payment: Payment | null): Promise<unknown> {
    const { book } = this.#chain;
    const records = book.records();
    const before = records.get(txId);
    const put = (one?: Payment | null) => (one ? records.set(txId, one) : records.delete(txId));
    put(payment);
    try {
      await book.save();
      return null;
    } catch (error) {
      this.#log(`${txId} not written down: ${error}`);
      put(before);
      return error;
    }
  }

  #change(txId: string, changes: Partial<PaymentUnderWay>): void {
    const payment = this.#recordOf(txId);
    if (payment) {
      this.#chain.book.records().set(txId, { ...payment, ...changes });
    }
  }

  /** None once the wallet is closed. */
  #recordOf(txId: string): Payment | undefined {
    const { book } = this.#chain;
    return book.isClosed() ? undefined : book.records().get(txId);
  }

  /** For what the chain tells again. */
  async #save(): Promise<void> {
    await this.#chain.book.save().catch((error) => this.#log(`payments under way not saved: ${error}`));
  }

  #log(message: string): void {
    AppLogger.i(`${this.#chain.coin.displayName}: ${message}`);
  }
}

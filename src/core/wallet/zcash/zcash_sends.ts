import { base64 } from '@scure/base';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { ZcashPayment, ZcashPlan } from '#/platform/engines/zcash_calls';
import { parseZcashAddress } from '../../address/codecs/parse_zcash_address';
import { CoinType } from '../../coins/coin_type';
import { NetworkException, WalletClosedException } from '../../error/exceptions';
import { SendBlockedException } from '../../error/send_blocked';
import {
  BroadcastUncertainException,
  InsufficientFundsException,
  OutdatedTransactionException,
  TransactionException,
} from '../../error/transaction_errors';
import { nodeHost } from '../../nodes/node_host';
import { AppLogger } from '../../utils/logger';
import { newPayment, type PaymentFile, type StoredPayment } from '../payments/payment_file';
import type { PaymentNews, PaymentWish } from '../payments/payment_under_way';
import { PaymentsUnderWay } from '../payments/payments_under_way';
import { refusalOf } from '../payments/refusal_of';
import type { PoolMigrationStepResult } from '../pool_migration';
import type { PassLoop } from '../sync/pass_loop';
import { planPayment, poolBalance, poolMasks } from './plan_payment';
import type { SaplingParams } from './sapling_params';
import { sumOf } from './spend_breakdown';
import { ZcashPendingTransaction } from './zcash_pending_transaction';
import { type ZcashReads, zcashShieldableBalance } from './zcash_reads';
import { ZcashBroadcastRejected, type ZcashSession } from './zcash_session';

/** Smaller notes cost more than they are worth. */
const smallestSweptNote = 5_000n;
const longestMemo = 512;
/** Nobody undoes a block that has so many above it. */
const finalDepth = 10;
/** Of a payment to the wallet itself: the same again is nothing unusual. */
const noWish: PaymentWish = { order: '' };

interface ZcashSendsParts {
  readonly sync: PassLoop;
  readonly reads: ZcashReads;
  readonly saplingParams: SaplingParams;
  /** Throws while the wallet is not open. */
  readonly session: () => ZcashSession;
  readonly clock: DeviceClock;
  readonly file: PaymentFile;
  /** What the screens show has changed. */
  readonly onNewRow: () => void;
}

export interface ZcashSendOrder {
  readonly amount: bigint;
  readonly destination: string;
  readonly memo: string;
  readonly includesTransparent: boolean;
  /** Sends all there is in the pools that it may take, whatever `amount` says. */
  readonly sweep: boolean;
}

/** Moves the wallet's money. Nothing here runs beside a pass, or beside each other. */
export class ZcashSends {
  /** The limit of a payment is the last block that can have it. */
  readonly payments: PaymentsUnderWay<StoredPayment>;
  readonly #parts: ZcashSendsParts;

  constructor(parts: ZcashSendsParts) {
    this.#parts = parts;
    const { clock, file, onNewRow, reads, sync } = parts;
    this.payments = new PaymentsUnderWay({
      coin: CoinType.zcash,
      clock,
      book: file,
      endsAll: true,
      handOver: (payment) => this.#handOver(payment),
      newsOf: (payments) => this.#newsOf(payments),
      // The mempool's watch has seen it, and the history has it once its notes are locked.
      isPassedOn: async ({ txId }) =>
        reads.pending.has(txId) || reads.knownTransfers.some((transfer) => transfer.txId === txId),
      onNews: () => {
        onNewRow();
        sync.request();
      },
    });
  }

  async stage(order: ZcashSendOrder, wish: PaymentWish): Promise<ZcashPendingTransaction> {
    const { includesTransparent, memo, sweep } = order;
    const address = order.destination.trim();
    const kind = parseZcashAddress(address)?.kind;
    if (!kind) {
      throw new TransactionException('Not a valid Zcash address for this network');
    }
    if (memo !== '' && (kind === 'tex' || kind === 'transparent')) {
      throw new TransactionException('A memo can only be sent to a shielded (unified or Sapling) address');
    }
    if (new TextEncoder().encode(memo).length > longestMemo) {
      throw new TransactionException(`A memo holds at most ${longestMemo} bytes`);
    }
    const { all, shielded, transparent } = poolMasks;
    const sourcePools = kind === 'tex' ? transparent : includesTransparent ? all : shielded;
    return this.#alone(async (session) => {
      await this.payments.admit(wish.order);
      try {
        const amount = sweep ? await sweepTarget(session, sourcePools) : order.amount;
        const payment = { address, amount, memo: memo || null, sourcePools, isFeeFromAmount: sweep };
        const hasSaplingParams = await this.#parts.saplingParams.check();
        const plan = await planPayment(session, payment, hasSaplingParams);
        return await this.#staged(session, plan, payment, wish);
      } catch (error) {
        const isShort = kind === 'tex' && error instanceof InsufficientFundsException;
        if (isShort && poolBalance(await session.balance(), shielded) > 0n) {
          throw new SendBlockedException(error.message, 'transparentOnly'); // A smaller amount would not help.
        }
        throw error;
      }
    });
  }

  /** Moves all transparent funds into the newest shielded pool. */
  async stageShield(): Promise<ZcashPendingTransaction> {
    return this.#alone(async (session) => {
      const amount = zcashShieldableBalance(await session.notes());
      if (amount <= 0n) {
        throw new InsufficientFundsException('Nothing to shield');
      }
      const payment = {
        address: session.unifiedAddress,
        amount,
        memo: null,
        sourcePools: poolMasks.transparent,
        isFeeFromAmount: true,
      };
      await this.#parts.saplingParams.check();
      return this.#staged(session, await session.prepare(payment), payment, null);
    });
  }

  async runMigrationStep(): Promise<PoolMigrationStepResult> {
    const step = await this.#alone(async (session) => {
      const answer = await session.stepMigration();
      await this.#parts.reads.refresh(session);
      return answer;
    });
    this.#parts.onNewRow();
    this.#parts.sync.request();
    switch (step.kind) {
      case 'split':
      case 'migrate':
        return { kind: step.kind, amount: step.fee };
      case 'complete':
      case 'nothingToDo':
        return { kind: step.kind, amount: null };
      case 'noServer':
        throw new NetworkException(`The migration step has not begun: ${step.reason}`);
      case 'error':
        throw new TransactionException(step.message || 'The migration step failed');
    }
  }

  #alone<T>(work: (session: ZcashSession) => Promise<T>): Promise<T> {
    const { session, sync } = this.#parts;
    session();
    // Once more, because the wallet can be closed while it waits.
    return sync.exclusive(async () => {
      await this.#recordPassedOn(session());
      return work(session());
    });
  }

  /** Of refused payments that wait to be mined all the same. The engine would spend their notes again. */
  async #recordPassedOn(session: ZcashSession): Promise<void> {
    const { reads } = this.#parts;
    const refused = this.payments.all.filter(({ isRefused }) => isRefused);
    for (const payment of refused.filter(({ txId }) => reads.pending.has(txId))) {
      await this.#recordPending(session, payment);
      reads.outdate();
    }
  }

  #recordPending(session: ZcashSession, { limit, txId }: StoredPayment): Promise<void> {
    const { tipHeight } = this.#parts.reads;
    return session
      .recordPending(tipHeight > 0 ? tipHeight : limit, txId)
      .catch((error) => AppLogger.w(`Zcash: could not record the pending transaction: ${error}`));
  }

  async #staged(
    session: ZcashSession,
    plan: ZcashPlan,
    payment: ZcashPayment,
    wish: PaymentWish | null,
  ): Promise<ZcashPendingTransaction> {
    const { clock, reads, saplingParams } = this.#parts;
    const isShield = wish === null;
    reads.outdate();
    const paid = sumOf(
      plan.outputs.filter(({ address }) => address === payment.address).map(({ value }) => value),
    );
    const asked = isShield ? payment.amount - plan.fee : payment.amount;
    const transaction = new ZcashPendingTransaction(
      {
        session,
        plan,
        amount: paid > 0n ? paid : asked,
        comment: payment.memo ?? '',
        isShield,
        now: new Date(clock.now()),
      },
      {
        saplingParams,
        send: (it) => this.#alone((current) => this.#send(current, it, wish ?? noWish)),
        onReleased: () => reads.outdate(),
      },
    );
    try {
      await this.#refuseExpired(session, plan);
      return transaction;
    } catch (error) {
      await transaction.discard();
      throw error;
    }
  }

  async #refuseExpired(session: ZcashSession, { expiryHeight }: ZcashPlan): Promise<void> {
    const scanned = await session.scannedHeight();
    if (scanned !== null && expiryHeight <= scanned) {
      AppLogger.w(
        `Zcash: ${nodeHost(this.#parts.sync.nodeUrl)} planned a transaction expiring at ${expiryHeight}, ` +
          `behind block ${scanned} this wallet has scanned; refusing it`,
      );
      throw new TransactionException(
        'The server planned this transaction at a stale chain tip: ' +
          `it would expire at block ${expiryHeight}, and the chain is past ${scanned}`,
      );
    }
  }

  async #send(
    session: ZcashSession,
    transaction: ZcashPendingTransaction,
    wish: PaymentWish,
  ): Promise<string> {
    if (session !== transaction.session) {
      throw new WalletClosedException('The wallet was opened anew; build the transaction again');
    }
    // After a restart, the mempool's watch can have told of an earlier one only since this was planned.
    const passedOn = await this.payments.takeBack(wish.order);
    const { raw, txid: txId } = await transaction.sign();
    const same = passedOn.find((one) => one.txId === txId);
    if (same) {
      this.payments.noteTold(same);
      return txId; // The server would refuse once more what the network has.
    }
    const { plan, row } = transaction;
    const payment = { txId, ...wish, sentAt: this.#parts.clock.now(), raw: base64.encode(raw), row };
    return this.payments.send(newPayment({ ...payment, limit: plan.expiryHeight }));
  }

  async #handOver(payment: StoredPayment): Promise<boolean> {
    const { reads, session: open, sync } = this.#parts;
    const session = open();
    await session.bindServer(sync.nodeUrl);
    try {
      await session.broadcast(payment.limit, base64.decode(payment.raw));
    } catch (error) {
      if (error instanceof ZcashBroadcastRejected) {
        await releaseLocksIfNothingPending(session);
        throw rejectionOf(error.message);
      }
      if (error instanceof BroadcastUncertainException) {
        await this.#recordPending(session, payment);
      }
      throw error;
    } finally {
      reads.outdate();
    }
    await this.#recordPending(session, payment);
    return true;
  }

  async #newsOf(payments: readonly StoredPayment[]): Promise<readonly PaymentNews<StoredPayment>[]> {
    const session = this.#parts.session();
    const scanned = (await session.scannedHeight()) ?? 0;
    const mined = (await session.transactions()).filter(({ height }) => height >= 1);
    return payments.map(({ limit, txId }) => {
      const landedAt = mined.find(({ txid }) => txid === txId)?.height;
      if (landedAt !== undefined) {
        return { fate: scanned - landedAt >= finalDepth ? 'final' : 'landed', landedAt };
      }
      return { fate: scanned - limit >= finalDepth ? 'void' : 'open' };
    });
  }
}

/** The same bytes are of no use any more once they have expired, or another device has spent their notes. */
function rejectionOf(reason: string): TransactionException {
  const message = `The network rejected the transaction: ${reason}`;
  if (/expir/i.test(reason)) {
    return new OutdatedTransactionException(message);
  }
  return refusalOf(message);
}

async function sweepTarget(session: ZcashSession, mask: number): Promise<bigint> {
  const notes = (await session.notes()).filter(
    ({ height, isLocked, pool, value }) =>
      !isLocked && height >= 1 && (mask & (1 << pool)) !== 0 && value >= smallestSweptNote,
  );
  const target = sumOf(notes.map(({ value }) => value));
  if (target <= 0n) {
    throw new InsufficientFundsException('Nothing spendable to send');
  }
  return target;
}

/** While another payment is on its way, its notes must stay out of reach. */
async function releaseLocksIfNothingPending(session: ZcashSession): Promise<void> {
  try {
    const isPending = (await session.transactions()).some(({ height, value }) => height < 1 && value < 0n);
    if (!isPending) {
      await session.releaseNoteLocks();
    }
  } catch (error) {
    AppLogger.w(
      `Zcash: could not release note locks after a rejected broadcast (a rescan clears them): ${error}`,
    );
  }
}

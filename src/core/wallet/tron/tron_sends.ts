import { HttpFailure } from '#/platform/http/http_client';
import { startTimer } from '#/toolkit/timers';
import { Turns } from '#/toolkit/turns';
import { CoinType } from '../../coins/coin_type';
import { AppException, NetworkException } from '../../error/exceptions';
import { NativeFeeShortfallException } from '../../error/native_fee_shortfall';
import {
  BroadcastUncertainException,
  InsufficientFundsException,
  OutdatedTransactionException,
  TransactionException,
} from '../../error/transaction_errors';
import { jsonMember } from '../../utils/json_member';
import { AppLogger } from '../../utils/logger';
import { feeWentUp } from '../fee_went_up';
import { mayHaveArrived } from '../may_have_arrived';
import { isHeldSoon } from '../payments/is_held_soon';
import { newPayment, type PaymentFile, type StoredPayment } from '../payments/payment_file';
import {
  hasJustFailed,
  isSameOrder,
  type PaymentNews,
  type PaymentWish,
} from '../payments/payment_under_way';
import { PaymentsUnderWay } from '../payments/payments_under_way';
import { unknownNews } from '../payments/unknown_news';
import { waitForReceipt } from '../payments/wait_for_receipt';
import { whileWanted } from '../payments/while_wanted';
import type { TransferPurpose } from '../wallet_transfer';
import { decodeTronNodeMessage } from './decode_tron_node_message';
import { finalCount } from './history/tron_confirmations';
import type { TronTxRecord } from './history/tron_history_records';
import { signTronCall, signTronTransfer } from './sign_tron_transaction';
import { movedPermissions, trx } from './stage_tron_transfer';
import { readTronAccount } from './tron_account_state';
import { TronRelayException, withTransportRetry } from './tron_node_steps';
import { readTronHead, readTronSender, type TronPaymentParts } from './tron_payment_parts';
import { type StagedTronTransaction, TronPendingTransaction } from './tron_pending_transaction';
import { readTronReceipt } from './tron_receipt';
import type { TronRpc } from './tron_rpc_client';
import { TronRpcException } from './tron_rpc_exception';
import { tronTransactionHex } from './tron_transaction';

/** Some time before it expires: the chain doesn't take it at the last moment. */
const signedAnewAfterMs = 270_000;
const lifeMs = 300_000;
/** Until nobody undoes the blocks any more that could have had a payment. */
const settlingMs = finalCount * 3_000;

/** Whoever pays a page knows by then what came of it. */
const tellingMs = 60_000;

/** The node could not hand it on, or something broke when it may have done so. */
const relayCodes: ReadonlySet<unknown> = new Set([
  'OTHER_ERROR',
  'SERVER_BUSY',
  'NO_CONNECTION',
  'NOT_ENOUGH_EFFECTIVE_CONNECTION',
]);

export interface TronCallReceipt {
  /** False: it was mined and failed, and its fee is spent. */
  readonly isSuccess: boolean;
}

export interface TronLocalRow {
  readonly amount: bigint;
  readonly assetId: string;
  readonly purpose: TransferPurpose | null;
  readonly toSelf: boolean;
}

interface TronSendsParts extends TronPaymentParts {
  readonly file: PaymentFile;
  /** Null: the account has made no such transaction. Throws when nobody can tell. */
  readonly findInHistory: (payment: StoredPayment) => Promise<TronTxRecord | null>;
  /** The latest block that the wallet has read, or 0. */
  readonly tip: () => number;
  /** Something has left, or may have. */
  readonly onSent: () => void;
}

/** What a node has against a signed transaction. */
class TronRefusalException extends TransactionException {
  constructor(
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

/** Hands signed transactions to the network. The limit of a payment is the time of the chain at which it expires. */
export class TronSends {
  readonly payments: PaymentsUnderWay<StoredPayment>;
  readonly #parts: TronSendsParts;
  readonly #turns = new Turns();
  /** What pages got since the wallet was opened, so that they could tell what became of it. */
  readonly #signedForPages = new Set<string>();

  constructor(parts: TronSendsParts) {
    this.#parts = parts;
    const { clock, file, onSent, tip } = parts;
    this.payments = new PaymentsUnderWay({
      coin: CoinType.tron,
      clock,
      book: file,
      handOver: (payment, isAgain) => this.#handOver(payment, isAgain),
      newsOf: (payments) => this.#newsOf(payments),
      endsAll: true,
      isPassedOn: async ({ txId }) =>
        holds(await parts.access.rpc(), txId).catch((error) => {
          throw new NetworkException(`${error}`); // What was to leave now has not.
        }),
      // Pages give some of theirs a minute only.
      shortestLifeMsOf: ({ limit, pageOrder, sentAt }) =>
        pageOrder === '' ? lifeMs : Math.min(lifeMs, limit + settlingMs - sentAt),
      readAt: tip,
      finalDepth: finalCount,
      onNews: onSent,
      // Some pages say that it has failed, and people pay by hand right then.
      onSettled: (payment) =>
        this.#signedForPages.has(payment.txId) &&
        startTimer(tellingMs, () => this.payments.noteTold(payment)),
    });
  }

  async prepare(
    wish: PaymentWish,
    stage: () => Promise<StagedTronTransaction>,
  ): Promise<TronPendingTransaction> {
    await this.payments.admit(wish.order);
    return new TronPendingTransaction(await stage(), (transaction) => this.#send(transaction, wish));
  }

  /** Throws when the network doesn't confirm it in time, and when the wallet is closed. */
  async waitForReceipt(txId: string, limitMs: number): Promise<TronCallReceipt> {
    const { access, clock } = this.#parts;
    const { hasFailed } = await waitForReceipt({
      clock,
      isClosed: () => access.isClosed,
      limitMs,
      ask: async () => readTronReceipt(await access.rpc(), txId),
      tooLate: `The TRON network has not confirmed ${txId} yet; check its status in history before trying again`,
    });
    return { isSuccess: !hasFailed };
  }

  /** One after the other: of two that were built for the same order, the second must know what became of the first. */
  #send(pending: TronPendingTransaction, wish: PaymentWish): Promise<string> {
    const requireWanted = whileWanted(wish, this.#parts.clock);
    return this.#turns.take(() => this.#sendNext(pending, wish, requireWanted));
  }

  async #sendNext(
    pending: TronPendingTransaction,
    wish: PaymentWish,
    requireWanted: () => void,
  ): Promise<string> {
    const { access, clock } = this.#parts;
    const { order } = wish;
    access.account();
    if (this.payments.all.some((payment) => payment.isUnclear && isSameOrder(payment.order, order))) {
      await this.payments.admit(order);
    }
    try {
      if (clock.elapsed() - pending.signedAt >= signedAnewAfterMs) {
        await this.#signAnew(pending);
      }
      requireWanted();
      return await this.payments.send(this.#paymentOf(pending, wish));
    } catch (error) {
      if (error instanceof BroadcastUncertainException) {
        const { call } = pending.staged;
        const what = call && !call.isTokenTransfer ? 'contract call' : 'send';
        const message = `No answer to the TRON ${what} ${pending.id}: ${error.message}`;
        throw new BroadcastUncertainException(message, error.txId);
      }
      throw error instanceof TronRefusalException ? refusalOf(error, pending) : exceptionFor(error);
    }
  }

  async #handOver({ raw, txId }: StoredPayment, isAgain: boolean): Promise<boolean> {
    const { access } = this.#parts;
    if (raw === '') {
      if (!isAgain) {
        this.#signedForPages.add(txId);
      }
      return false; // A web page sends it, or doesn't.
    }
    let mayHaveLeft = false;
    const handOver = async () => {
      const rpc = await access.rpc();
      access.account();
      try {
        const answer = await rpc.post('broadcasthex', { transaction: raw });
        if (relayCodes.has(answer.code)) {
          throw new TronRelayException(`${answer.code}: ${decodeTronNodeMessage(answer.message)}`);
        }
        if (answer.result !== true && typeof answer.code !== 'string') {
          throw new TronRpcException('it said neither yes nor no');
        }
        return answer;
      } catch (error) {
        mayHaveLeft ||= mayHaveArrived(error);
        throw error;
      }
    };
    try {
      const { code, message, result } = await withTransportRetry(access, handOver);
      if (result === true || code === 'DUP_TRANSACTION_ERROR') {
        return true;
      }
      const isHeld = async () => holds(await access.rpc(), txId);
      if (await (isAgain ? isHeld() : isHeldSoon(isHeld))) {
        AppLogger.w(`TRON: ${txId} is with the network, though the node refused it (${code})`);
        return true;
      }
      throw new TronRefusalException(String(code), decodeTronNodeMessage(message));
    } catch (error) {
      throw mayHaveLeft ? new BroadcastUncertainException(exceptionFor(error).message) : error;
    }
  }

  async #newsOf(payments: readonly StoredPayment[]): Promise<readonly PaymentNews<StoredPayment>[]> {
    const rpc = await this.#parts.access.rpc();
    // Before the receipts: what is mined in between would pass for expired otherwise.
    const head = await readTronHead(rpc);
    return Promise.all(
      payments.map(async (payment) => {
        const { limit, row, txId } = payment;
        const receipt = await nullIfRefused(readTronReceipt(rpc, txId));
        if (!receipt) {
          if (hasJustFailed(payment, head.number)) {
            return { fate: 'failed', landedAt: payment.landedAt };
          }
          const canStillLand = head.timestampMs < limit + settlingMs;
          return canStillLand ? { fate: 'open' } : this.#newsWithoutReceipt(rpc, payment, head.number);
        }
        const { blockNumber: landedAt, feeSun: feeAtomic, hasFailed } = receipt;
        const isFinal = head.number - landedAt >= finalCount;
        const fate = hasFailed ? 'failed' : isFinal ? 'final' : 'landed';
        return { fate, landedAt, row: row?.copyWith({ feeAtomic }) ?? null };
      }),
    );
  }

  /** Some nodes keep no receipts. Who believes them that an expired payment never landed pays twice. */
  async #newsWithoutReceipt(
    rpc: TronRpc,
    payment: StoredPayment,
    height: number,
  ): Promise<PaymentNews<StoredPayment>> {
    const answer = await nullIfRefused(rpc.post('gettransactionbyid', { value: payment.txId }));
    if (answer === null) {
      return this.#newsInHistory(payment);
    }
    if (answer.txID === undefined) {
      return { fate: 'void' };
    }
    const outcome = Array.isArray(answer.ret) ? jsonMember(answer.ret[0], 'contractRet') : null;
    const hasFailed = typeof outcome === 'string' && outcome !== 'SUCCESS';
    return { fate: hasFailed ? 'failed' : 'final', landedAt: height - finalCount };
  }

  async #newsInHistory(payment: StoredPayment): Promise<PaymentNews<StoredPayment>> {
    try {
      const record = await this.#parts.findInHistory(payment);
      return record
        ? { fate: record.isSuccess ? 'final' : 'failed', landedAt: record.blockNumber }
        : { fate: 'void' };
    } catch (error) {
      AppLogger.w(`TRON: nobody can tell what became of ${payment.txId}: ${error}`);
      return unknownNews(payment, this.#parts.clock.now());
    }
  }

  /** Only for what has never left. It must not become dearer than the user has seen. */
  async #signAnew(pending: TronPendingTransaction): Promise<void> {
    const { id, staged } = pending;
    const priced = await withTransportRetry(this.#parts.access, () => this.#price(staged));
    if (priced.quote.totalSun > staged.quote.totalSun) {
      throw feeWentUp();
    }
    pending.replace(priced);
    AppLogger.i(`TRON: re-signed ${id} as ${pending.id}`);
  }

  async #price({ address: to, amount, call, quote }: StagedTronTransaction) {
    const { access, prices } = this.#parts;
    const { base58: owner } = access.account();
    const rpc = await access.rpc();
    if (!call) {
      const [sender, payee] = await Promise.all([readTronSender(this.#parts, rpc), readTronAccount(rpc, to)]);
      return signTronTransfer(this.#parts, sender, { to, amount, activates: !payee.isActivated });
    }
    const [sender, energy] = await Promise.all([
      readTronSender(this.#parts, rpc),
      prices.callEnergy(rpc, owner, call),
    ]);
    const feeLimitSun = quote.feeLimitSun ?? 0n;
    return signTronCall(this.#parts, sender, { call, energy: energy.caller, feeLimitSun });
  }

  #paymentOf({ fee, id, signed, staged }: TronPendingTransaction, wish: PaymentWish): StoredPayment {
    const { access, clock } = this.#parts;
    const { address, amount, asset, purpose } = staged;
    const toSelf = address === access.account().base58;
    return newPayment({
      txId: id,
      ...wish,
      sentAt: clock.now(),
      raw: tronTransactionHex(signed),
      limit: signed.raw.expirationMs,
      row: tronRowOf({ amount, assetId: asset.id, purpose, toSelf }, fee),
    });
  }
}

/**
 * Whether the node knows a transaction that it has just refused. Whoever takes its word alone pays twice. Throws a
 * `BroadcastUncertainException` without an answer.
 */
async function holds(rpc: TronRpc, txId: string): Promise<boolean> {
  for (const method of ['gettransactionfrompending', 'gettransactionbyid']) {
    try {
      if ((await rpc.post(method, { value: txId })).txID !== undefined) {
        return true;
      }
    } catch (error) {
      if (error instanceof HttpFailure && (error.status ?? 500) >= 500) {
        throw new BroadcastUncertainException(
          `Nobody knows whether the refusal of ${txId} is true: ${error}`,
        );
      }
      AppLogger.i(`TRON: ${method} tells nothing of ${txId} after a refusal: ${error}`);
    }
  }
  return false;
}

/** Small nodes tell of no transaction, and refuse all questions for one. */
async function nullIfRefused<T>(answer: Promise<T>): Promise<T | null> {
  try {
    return await answer;
  } catch (error) {
    if (error instanceof TronRpcException) {
      return null;
    }
    throw error;
  }
}

/** How the activity shows what was signed, until the history has it. */
export function tronRowOf({ toSelf, ...row }: TronLocalRow, feeAtomic: bigint) {
  return toSelf
    ? { assetId: trx.id, amount: 0n, purpose: 'selfTransfer' as const, feeAtomic }
    : { ...row, feeAtomic };
}

/** What a node's refusal of a signed transaction means. */
function refusalOf(
  { code, message }: TronRefusalException,
  { fee, staged: { call } }: TronPendingTransaction,
): TransactionException {
  if (code === 'TRANSACTION_EXPIRATION_ERROR') {
    return new OutdatedTransactionException('The network refused the transaction as expired');
  }
  if (code === 'SIGERROR') {
    return new TransactionException(movedPermissions);
  }
  // Nodes really write it so.
  if (code === 'BANDWITH_ERROR' || message.toLowerCase().includes('balance is not sufficient')) {
    return call
      ? new NativeFeeShortfallException(
          call.isTokenTransfer
            ? 'Not enough TRX to cover the network fee for this token send'
            : 'Not enough TRX to cover this call and its network fee',
          trx,
          fee + call.callValue,
        )
      : new InsufficientFundsException('Insufficient funds for this amount plus the network fee');
  }
  const reason = message === '' ? '' : `: ${message}`;
  return new TransactionException(`The TRON network refused the transfer (${code})${reason}`);
}

function exceptionFor(error: unknown): AppException {
  if (error instanceof NetworkException) {
    return new NetworkException(
      `Couldn't reach the TRON network (${error.message}). Tap Send to try again — it won't be sent twice.`,
    );
  }
  if (error instanceof AppException) {
    return error;
  }
  return new TransactionException(
    error instanceof TronRpcException
      ? `The TRON node refused: ${error.message}`
      : `Broadcast failed: ${error}`,
  );
}

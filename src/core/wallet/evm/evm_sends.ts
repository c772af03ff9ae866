import type { DeviceClock } from '#/platform/clock/device_clock';
import { Turns } from '#/toolkit/turns';
import { shortenEthAddress } from '../../address/shorten_address';
import type { Asset } from '../../assets/asset';
import { CoinType } from '../../coins/coin_type';
import { exactAmountText } from '../../error/exact_amount_text';
import { NetworkException, WalletClosedException } from '../../error/exceptions';
import {
  BroadcastUncertainException,
  OutdatedTransactionException,
  PendingTransactionException,
  RepeatedPaymentException,
  ReplacedPaymentException,
  TransactionException,
} from '../../error/transaction_errors';
import { isJsonObject } from '../../utils/json_object';
import { AppLogger } from '../../utils/logger';
import { feeWentUp } from '../fee_went_up';
import { mayHaveArrived } from '../may_have_arrived';
import { isHeldSoon } from '../payments/is_held_soon';
import { newPayment, type PaymentFile, type StoredPayment } from '../payments/payment_file';
import {
  hasJustFailed,
  isForOther,
  isSameOrder,
  type PaymentNews,
  type PaymentWish,
  payeeIn,
} from '../payments/payment_under_way';
import { PaymentsUnderWay } from '../payments/payments_under_way';
import { unknownNews } from '../payments/unknown_news';
import { waitForReceipt } from '../payments/wait_for_receipt';
import type { EvmAccess } from './evm_access';
import { feesIn } from './evm_account';
import { readBaseFee, readMinedCount, readNonce, waitsForAnother } from './evm_chain_reads';
import { nodeFailure, transportSummary } from './evm_node_errors';
import {
  EvmPendingTransaction,
  type ReplacedTransaction,
  type StagedEvmTransaction,
} from './evm_pending_transaction';
import type { EvmRpc } from './evm_rpc_client';
import { EvmRpcException } from './evm_rpc_exception';
import { requireSigningSession } from './evm_session';
import { hexToInt } from './hex_quantity';
import { type FindInHistory, readNumberUser } from './read_number_user';

const longestWaitMs = 180_000;
/** Nobody undoes a block that has so many above it. */
const finalDepth = 12;

/** What gateways say in the place of an answer: the node behind them may have taken it. */
const saysNothing = /^internal (server |json-?rpc )?error\W*$|unavailable|upstream|bad gateway/i;

/** How nodes say that they have a transaction already. A letter before it changes the meaning: "unknown transaction". */
const heldAlready = /(?<![a-z])(already ?known|known transaction|already imported|already exists)/i;

/** It may be the payment itself that has used its number. */
const numberUsed = /nonce too low|oldnonce/i;

export interface ContractCallReceipt {
  /** False: it was mined and failed, and its fee is spent. */
  readonly isSuccess: boolean;
}

/** A node does not take a signed transaction, and does not know it either. */
class EvmRefusalException extends TransactionException {}

interface EvmSendsParts {
  readonly access: EvmAccess;
  readonly clock: DeviceClock;
  readonly file: PaymentFile;
  /** Those that the wallet knows. */
  readonly assets: () => readonly Asset[];
  readonly findInHistory: FindInHistory;
  /** The latest block that the wallet has read, or 0. */
  readonly tip: () => number;
  /** Something has left, or may have. */
  readonly onSent: () => void;
}

/** Hands signed transactions to the network. The limit of a payment is its number, of which the chain takes one. */
export class EvmSends {
  readonly payments: PaymentsUnderWay<StoredPayment>;
  readonly #parts: EvmSendsParts;
  readonly #turns = new Turns();
  /** Ids of payments whose sender has read that the next one takes their place. */
  readonly #named = new Set<string>();
  /** Ids of payments whose number a block has with something else. */
  readonly #displaced = new Set<string>();

  constructor(parts: EvmSendsParts) {
    this.#parts = parts;
    const { clock, file, onSent, tip } = parts;
    this.payments = new PaymentsUnderWay({
      coin: CoinType.ethereum,
      clock,
      book: file,
      handOver: (payment, isAgain) => this.#handOver(payment, isAgain),
      newsOf: (payments) => this.#newsOf(payments),
      excludesRivals: true,
      isHeld: async (payment) => {
        const holder = await this.#holderOf(payment);
        return holder === 'other' ? null : holder === 'own';
      },
      isPassedOn: async (payment) => (await this.#holderOf(payment)) === 'own',
      readAt: tip,
      finalDepth,
      onNews: onSent,
    });
  }

  /**
   * What nobody has is excluded by its number, and by no other one: it may just have been mined with it. What offers too
   * little for today's blocks makes room. Its sender reads that after a yes to the next one, because screens also build
   * what they never send, and tell nobody what came of it.
   */
  async prepare(
    wish: PaymentWish,
    stage: (replaced: ReplacedTransaction | null) => Promise<StagedEvmTransaction>,
  ): Promise<EvmPendingTransaction> {
    const earlier = await this.payments.admit(wish.order).catch(async (error) => {
      if (error instanceof NetworkException && (await this.#parts.access.leaveNode())) {
        return this.payments.admit(wish.order);
      }
      throw error;
    });
    const outbid = await this.#tooCheap();
    const replaced = outbid && { ...feesIn(outbid.raw), nonce: BigInt(outbid.limit) };
    const staged = await stage(replaced).catch((error) => {
      if (earlier && error instanceof PendingTransactionException) {
        return null; // Most likely it is the earlier one that still waits to be mined.
      }
      throw error;
    });
    const failed = this.#failedBefore(wish, staged?.nonce);
    if (failed.some(({ isRefused }) => isRefused)) {
      await this.payments.admit(wish.order); // It may have been mined since nobody had it.
    }
    const doubtful = earlier ?? failed.find(({ isRefused }) => !isRefused);
    if (!staged || (doubtful && BigInt(doubtful.limit) !== staged.nonce)) {
      const isOther = isForOther(doubtful?.order ?? '', wish.order);
      throw new RepeatedPaymentException(`${doubtful?.txId} may have arrived`, isOther);
    }
    return new EvmPendingTransaction(staged, (transaction) => this.#send(transaction, wish, outbid));
  }

  /** One after the other: of two that were built with the same number, the second must know of the first. */
  #send(staged: StagedEvmTransaction, wish: PaymentWish, outbid: StoredPayment | null): Promise<string> {
    return this.#turns.take(async () => {
      const { access, clock } = this.#parts;
      const sentAt = clock.now(); // The device can sleep while nodes are asked.
      const { hash } = staged.signed;
      const { fee: feeAtomic, nonce, signed, spending } = staged;
      const rivals = this.payments.all.filter(
        ({ fate, limit, txId }) => fate === 'open' && BigInt(limit) === nonce && txId !== hash,
      );
      const isSame = (one: StoredPayment) => isSameOrder(one.order, wish.order);
      // It had failed when this was built, and its block was undone. Another number doesn't exclude it.
      const back = this.payments.all.find(
        (one) => one.fate === 'open' && one.isUnclear && BigInt(one.limit) < nonce && isSame(one),
      );
      if (back) {
        throw new RepeatedPaymentException(
          `${back.txId} may still arrive`,
          isForOther(back.order, wish.order),
        );
      }
      await this.#ensureNoneWaits(rivals, outbid?.txId);
      await this.#ensureBlocksTake(staged);
      requireSigningSession(access, staged.isCurrent); // After all that can take long.
      const row = spending && { ...spending, assetId: spending.asset.id, feeAtomic };
      const limit = Number(nonce);
      const payment = newPayment({ txId: hash, ...wish, sentAt, raw: signed.raw, limit, row });
      await this.payments.send(payment);
      await Promise.all(rivals.map((rival) => this.payments.giveUp(rival, isSame(rival) ? hash : undefined)));
      return hash;
    });
  }

  /** Throws after three minutes without one, and when the wallet is closed. */
  async waitForReceipt(hash: string): Promise<ContractCallReceipt> {
    const { access, clock } = this.#parts;
    const { isSuccess } = await waitForReceipt({
      clock,
      isClosed: () => access.isClosed,
      limitMs: longestWaitMs,
      ask: async () => receiptOf(await access.rpc(), hash),
      tooLate: 'Timed out waiting for the transaction to confirm; check it on an explorer before retrying',
    });
    return { isSuccess };
  }

  /** The same payments, when nobody had them and their numbers are used now: most likely by themselves. */
  #failedBefore({ order }: PaymentWish, nonce = 0n): readonly StoredPayment[] {
    return this.payments.all.filter(
      (one) =>
        one.fate === 'failed' &&
        one.landedAt === null &&
        BigInt(one.limit) < nonce &&
        !this.#displaced.has(one.txId) &&
        isSameOrder(one.order, order),
    );
  }

  /** The payment for which all later ones would wait, because it offers too little for today's blocks. */
  async #tooCheap(): Promise<StoredPayment | null> {
    const next = this.payments.all.find(({ fate }) => fate === 'open');
    if (!next) {
      return null;
    }
    const rpc = await this.#nodeForSending();
    const baseFee = await readBaseFee(rpc).catch(() => 0n); // Whoever builds the next one asks again.
    const isCheap = feesIn(next.raw).maxFeePerGas < baseFee;
    // Another device can have seen to it.
    return isCheap && (await this.#holderOf(next).catch(() => 'other')) !== 'other' ? next : null;
  }

  /** Nobody loses a payment unasked that was told as sent. */
  #ensureIsNamed({ order, row, txId }: StoredPayment): void {
    if (this.#named.has(txId)) {
      return;
    }
    this.#named.add(txId);
    const asset = this.#parts.assets().find(({ id }) => id === row?.assetId);
    const kind = row && asset ? `payment of ${exactAmountText(row.amount, asset)}` : 'transaction';
    const payment = `${kind} to ${shortenEthAddress(payeeIn(order))}`;
    throw new ReplacedPaymentException(txId, payment);
  }

  /** Another one with the same number would take the place of what waits to be mined, or still could. */
  async #ensureNoneWaits(rivals: readonly StoredPayment[], outbid?: string): Promise<void> {
    for (const rival of rivals) {
      if (rival.txId === outbid) {
        this.#ensureIsNamed(rival);
        continue;
      }
      const look = this.payments.isLate(rival) ? this.#isHeld(rival) : this.#handOver(rival);
      const isThere = await look.catch((error) => {
        if (error instanceof EvmRefusalException || error instanceof OutdatedTransactionException) {
          return false;
        }
        // Nobody can tell, and what was to leave now has not.
        throw error instanceof BroadcastUncertainException
          ? new NetworkException(`Broadcast failed: ${error.message}`)
          : error;
      });
      if (isThere) {
        throw waitsForAnother();
      }
      if (!rival.isUnclear) {
        this.#ensureIsNamed(rival);
      }
    }
  }

  /** When blocks cost more by now than it offers, it would wait, and all later ones behind it. */
  async #ensureBlocksTake({ maxFeePerGas }: StagedEvmTransaction): Promise<void> {
    const rpc = await this.#nodeForSending();
    const baseFee = await readBaseFee(rpc).catch((error) => {
      throw error instanceof TransactionException ? error : nodeFailure('Broadcast failed', error);
    });
    if (maxFeePerGas < baseFee) {
      throw feeWentUp();
    }
  }

  async #handOver({ raw, txId }: StoredPayment, isAgain = false): Promise<boolean> {
    const rpc = await this.#nodeForSending();
    try {
      const answer = await rpc.call('eth_sendRawTransaction', [raw]);
      if (typeof answer !== 'string' || answer.toLowerCase() !== txId) {
        throw new TypeError('the node named another transaction');
      }
    } catch (error) {
      if (!mayHaveArrived(error)) {
        throw nodeFailure('Broadcast failed', error);
      }
      const refusal = error instanceof EvmRpcException ? error.message : null;
      const isHeld = refusal === null ? null : await networkHolds(rpc, txId, refusal, isAgain);
      if (isHeld === null || (isAgain && numberUsed.test(refusal ?? ''))) {
        const reason = refusal ?? transportSummary(error);
        throw new BroadcastUncertainException(`No answer to the Ethereum send ${txId}: ${reason}`);
      }
      if (!isHeld) {
        const Refusal = numberUsed.test(refusal ?? '') ? OutdatedTransactionException : EvmRefusalException;
        throw new Refusal(`Broadcast failed: ${refusal}`);
      }
      AppLogger.i(`Ethereum: ${txId} is already with the network (${refusal})`);
    }
    return true;
  }

  /** Who has the number of a payment: itself, or another one, which may pay the same at a higher fee. Sends nothing. */
  async #holderOf({ limit, txId }: StoredPayment): Promise<'own' | 'other' | 'none'> {
    const rpc = await this.#nodeForSending();
    try {
      if ((await rpc.call('eth_getTransactionByHash', [txId])) !== null) {
        return 'own';
      }
      const count = await readNonce(rpc, this.#parts.access.account().address);
      return count > BigInt(limit) ? 'other' : 'none';
    } catch (error) {
      throw nodeFailure('Broadcast failed', error);
    }
  }

  async #isHeld(payment: StoredPayment): Promise<boolean> {
    return (await this.#holderOf(payment)) !== 'none';
  }

  async #nodeForSending(): Promise<EvmRpc> {
    const { access } = this.#parts;
    try {
      const rpc = await access.rpc();
      requireSigningSession(access);
      return rpc;
    } catch (error) {
      if (error instanceof WalletClosedException) {
        throw error;
      }
      throw error instanceof EvmRpcException
        ? new TransactionException(`Broadcast failed: ${error.message}`)
        : nodeFailure('Broadcast failed', error);
    }
  }

  /**
   * For a payment whose number is used up. Who believes too early that it can't arrive pays twice, also when another device
   * has raised its fee.
   */
  async #newsWithoutReceipt(payment: StoredPayment, tip: number): Promise<PaymentNews<StoredPayment>> {
    const { access, clock, findInHistory } = this.#parts;
    const { fate, limit, replacedBy, txId } = payment;
    const isOver = (one: StoredPayment) =>
      one.limit === limit && one.txId !== txId && (one.landedAt !== null || one.txId === replacedBy);
    if (fate === 'failed' && this.payments.all.some(isOver)) {
      this.#displaced.add(txId);
      return { fate: 'open' };
    }
    const unknown = unknownNews(payment, clock.now());
    try {
      const { address } = access.account();
      const user = await readNumberUser({ rpc: await access.rpc(), address, findInHistory }, payment);
      if (!user) {
        return unknown;
      }
      const { hasFailed, isSame, landedAt } = user;
      const isFinal = tip - landedAt >= finalDepth;
      if (user.txId === txId) {
        return { fate: hasFailed ? 'failed' : isFinal ? 'final' : 'landed', landedAt };
      }
      if (isSame && !hasFailed) {
        return { fate: isFinal ? 'final' : 'landed', landedAt, arrivedAs: user.txId };
      }
      this.#displaced.add(txId);
      return { fate: isFinal ? 'void' : 'open' };
    } catch (error) {
      AppLogger.w(`Ethereum: nobody can tell what has used the number of ${txId}: ${error}`);
      return unknown;
    }
  }

  async #newsOf(payments: readonly StoredPayment[]): Promise<readonly PaymentNews<StoredPayment>[]> {
    const { access } = this.#parts;
    const rpc = await access.rpc();
    const tip = hexToInt(await rpc.call('eth_blockNumber'));
    const count = await readMinedCount(rpc, access.account().address);
    return Promise.all(
      payments.map(async (payment) => {
        const { fate, limit, txId } = payment;
        const receipt = await receiptOf(rpc, txId);
        if (!receipt) {
          if (hasJustFailed(payment, tip)) {
            return { fate: 'failed', landedAt: payment.landedAt };
          }
          const isSettled = fate === 'failed' && this.#displaced.has(txId);
          return BigInt(limit) < count && !isSettled
            ? this.#newsWithoutReceipt(payment, tip)
            : { fate: 'open' };
        }
        const { isSuccess, landedAt } = receipt;
        const isFinal = tip - landedAt >= finalDepth;
        return { fate: isSuccess ? (isFinal ? 'final' : 'landed') : 'failed', landedAt };
      }),
    );
  }
}

async function receiptOf(rpc: EvmRpc, hash: string) {
  const receipt = await rpc.call('eth_getTransactionReceipt', [hash]);
  return isJsonObject(receipt)
    ? { isSuccess: /^(0x)?0*1$/.test(String(receipt.status)), landedAt: hexToInt(receipt.blockNumber) }
    : null;
}

/** Whether the network has a transaction that the node refuses. Null: nobody knows. */
async function networkHolds(
  rpc: EvmRpc,
  hash: string,
  refusal: string,
  isAgain: boolean,
): Promise<boolean | null> {
  if (heldAlready.test(refusal)) {
    return true;
  }
  if (BroadcastUncertainException.looksLikeTimeout(refusal)) {
    return null;
  }
  try {
    const isHeld = async () => (await rpc.call('eth_getTransactionByHash', [hash])) !== null;
    const isKnown = await (isAgain ? isHeld() : isHeldSoon(isHeld));
    return isKnown || !saysNothing.test(refusal) ? isKnown : null;
  } catch (error) {
    AppLogger.w(`Ethereum: could not look up ${hash} after "${refusal}": ${error}`);
    return null;
  }
}

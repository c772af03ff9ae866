import { delay } from '#/toolkit/timers';
import { AppException, NetworkException, WalletClosedException } from '../../error/exceptions';
import { NativeFeeShortfallException } from '../../error/native_fee_shortfall';
import {
  BroadcastUncertainException,
  InsufficientFundsException,
  RepeatedPaymentException,
  TransactionException,
} from '../../error/transaction_errors';
import { AppLogger } from '../../utils/logger';
import { mayHaveArrived } from '../may_have_arrived';
import { decodeTronNodeMessage } from './decode_tron_node_message';
import { signTronCall, signTronTransfer } from './sign_tron_transaction';
import { movedPermissions, trx } from './stage_tron_transfer';
import { readTronAccount } from './tron_account_state';
import type { TronLocalSends } from './tron_local_sends';
import {
  contractStep,
  isTransportError,
  TronRelayException,
  transportSummary,
  withTransportRetry,
} from './tron_node_steps';
import { readTronHead, readTronSender, type TronPaymentParts } from './tron_payment_parts';
import { type StagedTronTransaction, TronPendingTransaction } from './tron_pending_transaction';
import { readTronReceipt } from './tron_receipt';
import { TronRpcException } from './tron_rpc_exception';
import { tronTransactionHex } from './tron_transaction';

/** Some time before it expires: the chain doesn't take it at the last moment. */
const signedAnewAfterMs = 270_000;
const receiptPollMs = 3_000;

/** The node could not hand it on, or says so. */
const relayCodes: ReadonlySet<unknown> = new Set([
  'SERVER_BUSY',
  'NO_CONNECTION',
  'NOT_ENOUGH_EFFECTIVE_CONNECTION',
]);

const refusedAsExpired = 'The network refused the transaction as expired; try again';

/** What the chain says of a signed transaction. */
type Fate = 'onChain' | 'stillValid' | 'expired';

export interface TronCallReceipt {
  /** False: it was mined and failed, and its fee is spent. */
  readonly isSuccess: boolean;
}

interface TronSendsParts extends TronPaymentParts {
  readonly localSends: TronLocalSends;
  /** Something has left, or may have. */
  readonly onSent: () => void;
}

/** Hands signed transactions to the network, and never two for one wish of the user. */
export class TronSends {
  readonly #parts: TronSendsParts;
  /** By key: what is on its way, or may be. */
  readonly #unclear = new Map<string, TronPendingTransaction>();

  constructor(parts: TronSendsParts) {
    this.#parts = parts;
  }

  /** Gives the same transaction for the same wish as long as the chain may still take the first one. */
  async prepare(key: string, stage: () => Promise<StagedTronTransaction>): Promise<TronPendingTransaction> {
    const unclear = this.#unclear.get(key);
    if (unclear) {
      const chainTimeMs = await this.#chainTimeMs();
      if (chainTimeMs < unclear.signed.raw.expirationMs) {
        return unclear;
      }
      this.#forget(unclear);
    } else {
      await this.#requireNoneCutShort(key);
    }
    return new TronPendingTransaction(key, await stage(), (transaction) => this.#commit(transaction));
  }

  /** Throws when the network doesn't confirm it in time, and when the wallet is closed. */
  async waitForReceipt(txId: string, timeLimitMs: number): Promise<TronCallReceipt> {
    const { access, clock } = this.#parts;
    const deadline = clock.elapsed() + timeLimitMs;
    while (!access.isClosed) {
      const receipt = await this.#receiptOf(txId);
      if (receipt) {
        return receipt;
      }
      if (clock.elapsed() >= deadline) {
        throw new TransactionException(
          `The TRON network has not confirmed ${txId} yet; check its status in history before trying again`,
        );
      }
      await delay(receiptPollMs);
    }
    throw new WalletClosedException('TRON wallet closed while waiting for a receipt');
  }

  async #commit(pending: TronPendingTransaction): Promise<string> {
    const first = this.#unclear.get(pending.key);
    if (first && first !== pending) {
      return first.commit();
    }
    this.#unclear.set(pending.key, pending);
    try {
      await this.#deliver(pending);
    } catch (error) {
      const refusal = exceptionFor(error);
      if (!pending.mayBeOnChain) {
        this.#forget(pending);
        this.#parts.localSends.remove(pending.id);
        throw refusal;
      }
      this.#record(pending, pending.key);
      const { call } = pending.staged;
      const what = call && !call.isTokenTransfer ? 'contract call' : 'send';
      throw new BroadcastUncertainException(
        `No answer to the TRON ${what} ${pending.id}: ${refusal.message}`,
      );
    }
    this.#forget(pending);
    this.#record(pending, null);
    return pending.id;
  }

  /** Ends quietly once the network has it. */
  async #deliver(pending: TronPendingTransaction): Promise<void> {
    const { access, clock } = this.#parts;
    access.account();
    if (pending.mayBeOnChain) {
      const fate = await this.#settle(pending);
      if (fate === 'onChain') {
        return;
      }
      if (fate === 'expired') {
        await this.#signAnew(pending);
      }
    } else if (clock.elapsed() - pending.signedAt >= signedAnewAfterMs) {
      await this.#signAnew(pending);
    }
    if (await this.#broadcast(pending)) {
      return;
    }
    const fate = await this.#settle(pending);
    if (fate === 'onChain') {
      return;
    }
    if (fate === 'stillValid' && pending.mayBeOnChain) {
      throw new TransactionException(refusedAsExpired);
    }
    await this.#signAnew(pending);
    if (!(await this.#broadcast(pending))) {
      throw new TransactionException(refusedAsExpired);
    }
  }

  /** False: the node refuses it as expired. */
  async #broadcast(pending: TronPendingTransaction): Promise<boolean> {
    const { access, localSends } = this.#parts;
    const transaction = tronTransactionHex(pending.signed);
    await localSends.announce(this.#localSend(pending, pending.key));
    const { code, message, result } = await withTransportRetry(access, async () => {
      const rpc = await access.rpc();
      access.account();
      try {
        const answer = await rpc.post('broadcasthex', { transaction });
        if (relayCodes.has(answer.code)) {
          throw new TronRelayException(`${answer.code}: ${decodeTronNodeMessage(answer.message)}`);
        }
        if (answer.result !== true && typeof answer.code !== 'string') {
          throw new TronRpcException('it said neither yes nor no');
        }
        return answer;
      } catch (error) {
        if (mayHaveArrived(error)) {
          pending.doubt();
        }
        throw error;
      }
    });
    if (result === true || code === 'DUP_TRANSACTION_ERROR') {
      return true;
    }
    if (code === 'TRANSACTION_EXPIRATION_ERROR') {
      return false;
    }
    throw refusalOf(String(code), decodeTronNodeMessage(message), pending);
  }

  /** Reads the head first: what was mined in between would pass for expired otherwise. */
  async #settle({ signed }: TronPendingTransaction): Promise<Fate> {
    const { access } = this.#parts;
    const fate = await withTransportRetry(access, async (): Promise<Fate> => {
      const rpc = await access.rpc();
      const { timestampMs } = await readTronHead(rpc);
      if (await readTronReceipt(rpc, signed.txId)) {
        return 'onChain';
      }
      return timestampMs < signed.raw.expirationMs ? 'stillValid' : 'expired';
    });
    AppLogger.i(`TRON: ${signed.txId} is ${fate}`);
    return fate;
  }

  /** Only for what the chain doesn't have and won't take. It must not become dearer than the user has seen. */
  async #signAnew(pending: TronPendingTransaction): Promise<void> {
    const { access, localSends } = this.#parts;
    const { id, staged } = pending;
    pending.expire();
    localSends.remove(id);
    const priced = await withTransportRetry(access, () => this.#price(staged));
    if (priced.quote.totalSun > staged.quote.totalSun) {
      throw new TransactionException(
        'The network fee went up while this send waited for confirmation — go back and review it again',
      );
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

  /** The wallet was closed since, so the transaction itself is gone and can't be given again. */
  async #requireNoneCutShort(key: string): Promise<void> {
    const until = this.#parts.localSends.unansweredUntil(key);
    if (until !== null && (await this.#chainTimeMs()) < until) {
      throw new RepeatedPaymentException('The same TRON payment may still be on its way');
    }
  }

  /** Asks the node: what the last pass saw can be old. */
  #chainTimeMs(): Promise<number> {
    const { access } = this.#parts;
    return contractStep(access, async () => (await readTronHead(await access.rpc())).timestampMs);
  }

  #forget(pending: TronPendingTransaction): void {
    if (this.#unclear.get(pending.key) === pending) {
      this.#unclear.delete(pending.key);
    }
  }

  #record(pending: TronPendingTransaction, unansweredKey: string | null): void {
    const { access, localSends, onSent } = this.#parts;
    if (!access.isClosed) {
      localSends.add(this.#localSend(pending, unansweredKey));
      onSent();
    }
  }

  #localSend({ fee, id, signed, staged }: TronPendingTransaction, unansweredKey: string | null) {
    const { access, clock } = this.#parts;
    return {
      txId: id,
      unansweredKey,
      assetId: staged.asset.id,
      amount: staged.amount,
      purpose: staged.purpose,
      quotedFeeSun: fee,
      expiresAtMs: signed.raw.expirationMs,
      createdAt: clock.now(),
      isToSelf: staged.address === access.account().base58,
    };
  }

  async #receiptOf(txId: string): Promise<TronCallReceipt | null> {
    try {
      const receipt = await readTronReceipt(await this.#parts.access.rpc(), txId);
      return receipt && { isSuccess: !receipt.hasFailed };
    } catch (error) {
      if (!isTransportError(error) && !(error instanceof TronRpcException)) {
        throw error;
      }
      const reason = isTransportError(error) ? transportSummary(error) : error.message;
      AppLogger.d(`TRON: receipt of ${txId} unread: ${reason}`);
      return null;
    }
  }
}

/** What a node's refusal of a signed transaction means. */
function refusalOf(
  code: string,
  message: string,
  { fee, staged: { call } }: TronPendingTransaction,
): TransactionException {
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
    return new TransactionException(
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

import { base58, base64 } from '@scure/base';
import type { DeviceClock } from '#/platform/clock/device_clock';
import { delay, withTimeLimit } from '#/toolkit/timers';
import {
  BroadcastUncertainException,
  InsufficientFundsException,
  TransactionException,
} from '../../../error/transaction_errors';
import { AppLogger } from '../../../utils/logger';
import { confirmed, integerOf } from '../rpc/solana_answers';
import { requireMainnet } from '../rpc/solana_node';
import { naming } from '../rpc/solana_node_errors';
import type { SolanaRpcException } from '../rpc/solana_rpc';
import { type SolanaPayments, sendSolanaPayment } from '../sends/solana_payments';
import type { SolanaSigner } from '../sends/solana_signer';
import { cannotPayFees } from '../sends/solana_stake_refusals';
import type { SolanaAccess } from '../solana_access';
import { solanaErrorKindOf, solanaErrorText } from '../solana_error_kind';
import type { SolanaPendingSend } from '../state/solana_pending_send';
import type { SolanaWireTransaction } from '../wire/solana_wire_transaction';
import { blockhashCall, blockhashLives } from './blockhash_lives';
import { dappTransactionOf } from './dapp_transaction_of';

/** For how many blocks the network takes a transaction. */
const blockhashLifetime = 150;
const lookMs = 500;
const mostLooks = 10;
/** A look can take long, too, and people wait after their yes. */
const longestLookMs = lookMs * mostLooks;

/** What the activity shows of a web page's transaction until the history has it. */
export type SolanaDappReview = Pick<SolanaPendingSend, 'amount' | 'assetId' | 'fee' | 'order' | 'setup'>;

interface SolanaDappSendsParts {
  readonly access: SolanaAccess;
  readonly clock: DeviceClock;
  readonly payments: SolanaPayments;
  readonly signer: SolanaSigner;
}

/** Signs and sends what web pages have built. Whoever calls has asked the user. */
export class SolanaDappSends {
  readonly #parts: SolanaDappSendsParts;

  constructor(parts: SolanaDappSendsParts) {
    this.#parts = parts;
  }

  /** Gives the whole transaction with the wallet's signature. Others may still be missing. */
  async sign(bytes: Uint8Array): Promise<Uint8Array> {
    const transaction = dappTransactionOf(bytes);
    const slot = transaction.slotOf(this.#parts.access.state().address);
    if (slot === null) {
      throw new TransactionException('The Solana transaction does not ask this wallet to sign');
    }
    return transaction.withSignature(slot, await this.#parts.signer.signBytes(transaction.messageBytes));
  }

  /**
   * Gives the signature as soon as the network has it. What becomes of it is found out afterwards. Throws a
   * `BroadcastUncertainException` when nobody says that it has.
   */
  async send(review: SolanaDappReview, bytes: Uint8Array): Promise<string> {
    const { access, payments } = this.#parts;
    const { pendingSends } = access.state();
    const transaction = dappTransactionOf(bytes);
    if (!transaction.isSigned) {
      throw new TransactionException('The Solana transaction is missing a signature');
    }
    const known = pendingSends.get(signatureOf(transaction));
    const isUnderWay = known && (known.fate !== 'failed' || known.landedAt !== null);
    if (isUnderWay && !known.isUnclear) {
      return known.txId;
    }
    // The wallet sends by itself again what the page sends again.
    const { isTaken, send } = isUnderWay
      ? { isTaken: false, send: known }
      : await naming('The Solana transaction did not go out', async () => {
          const record = await this.#recordOf(review, transaction);
          return { isTaken: await sendSolanaPayment(payments, record, dappRefusal), send: record };
        });
    const hasLanded = () => withTimeLimit(this.#hasLanded(send), longestLookMs, () => false);
    if (!isTaken && !(await hasLanded().catch(() => false))) {
      throw new BroadcastUncertainException(`No answer to the Solana transaction ${send.txId}`, send.txId);
    }
    payments.noteTold(send);
    payments.untilSettled(send).then(
      (fate) => AppLogger.i(`Solana dApp transaction ${send.txId}: ${fate}`),
      (error) => AppLogger.w(`Solana dApp transaction ${send.txId}: ${error}`),
    );
    return send.txId;
  }

  /** Most often only the answer was lost. */
  async #hasLanded({ txId }: SolanaPendingSend): Promise<boolean> {
    const { access, payments } = this.#parts;
    for (let look = 0; look < mostLooks; look += 1) {
      await delay(lookMs);
      await payments.follow();
      if (access.state().pendingSends.get(txId)?.fate !== 'open') {
        return true;
      }
    }
    return false;
  }

  async #recordOf(review: SolanaDappReview, transaction: SolanaWireTransaction): Promise<SolanaPendingSend> {
    const { bytes, message } = transaction;
    const { access, clock } = this.#parts;
    const rpc = await access.rpc();
    const [genesisHash, height, isValid] = await rpc.batch([
      ['getGenesisHash'],
      ['getBlockHeight', [confirmed]],
      blockhashCall(message.recentBlockhash),
    ]);
    requireMainnet(rpc, genesisHash);
    if (!(await blockhashLives(rpc, message.recentBlockhash, isValid))) {
      throw new TransactionException('The Solana transaction expired before it went out');
    }
    return {
      ...review,
      txId: signatureOf(transaction),
      fate: 'open',
      isUnclear: true,
      landedAt: null,
      transaction: base64.encode(bytes),
      lastValidHeight: Number(integerOf(height)) + blockhashLifetime,
      sentAt: clock.now(),
      to: '',
      stakeKind: null,
      voter: null,
    };
  }
}

/** The first one names the transaction everywhere. */
function signatureOf({ signatures }: SolanaWireTransaction): string {
  return base58.encode(signatures[0] ?? new Uint8Array());
}

function dappRefusal(answer: SolanaRpcException): TransactionException {
  const error = answer.transactionError;
  const kind = solanaErrorKindOf(error);
  if (kind === 'insufficientFundsForFee') {
    return new InsufficientFundsException('Not enough SOL to pay the network fee');
  }
  return kind === 'accountCannotPayFees'
    ? cannotPayFees()
    : new TransactionException(
        `The Solana network refused the transaction: ${error === null ? answer : solanaErrorText(error)}`,
      );
}

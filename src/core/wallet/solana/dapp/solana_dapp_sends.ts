import { base58, base64 } from '@scure/base';
import type { DeviceClock } from '#/platform/clock/device_clock';
import { WalletClosedException } from '../../../error/exceptions';
import { InsufficientFundsException, TransactionException } from '../../../error/transaction_errors';
import { AppLogger } from '../../../utils/logger';
import { confirmed, integerOf } from '../rpc/solana_answers';
import { requireMainnet } from '../rpc/solana_node';
import { naming } from '../rpc/solana_node_errors';
import type { SolanaRpc, SolanaRpcException } from '../rpc/solana_rpc';
import type { SolanaDelivery } from '../sends/solana_delivery';
import type { SolanaSigner } from '../sends/solana_signer';
import { cannotPayFees } from '../sends/solana_stake_refusals';
import type { SolanaAccess } from '../solana_access';
import { solanaErrorKindOf, solanaErrorText } from '../solana_error_kind';
import type { SolanaPendingSend } from '../state/solana_pending_send';
import type { SolanaWireTransaction } from '../wire/solana_wire_transaction';
import { dappTransactionOf } from './dapp_transaction_of';

/** For how many blocks the network takes a transaction. */
const blockhashLifetime = 150;

/** What the activity shows of a web page's transaction until the history has it. */
export type SolanaDappReview = Pick<SolanaPendingSend, 'amount' | 'assetId' | 'fee' | 'setup'>;

interface SolanaDappSendsParts {
  readonly access: SolanaAccess;
  readonly clock: DeviceClock;
  readonly delivery: SolanaDelivery;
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

  /** Gives the signature as soon as the network has it. What becomes of it is found out afterwards. */
  async send(review: SolanaDappReview, bytes: Uint8Array): Promise<string> {
    this.#parts.access.state();
    const transaction = dappTransactionOf(bytes);
    if (!transaction.isSigned) {
      throw new TransactionException('The Solana transaction is missing a signature');
    }
    const rpc = this.#parts.access.newRpc();
    try {
      const send = await naming('The Solana transaction did not go out', () =>
        this.#send(rpc, review, transaction),
      );
      void this.#follow(rpc, send);
      return send.signature;
    } catch (error) {
      rpc.close();
      throw error;
    }
  }

  async #send(
    rpc: SolanaRpc,
    review: SolanaDappReview,
    { bytes, signatures }: SolanaWireTransaction,
  ): Promise<SolanaPendingSend> {
    const { access, clock, delivery } = this.#parts;
    const [genesisHash, height] = await rpc.batch([['getGenesisHash'], ['getBlockHeight', [confirmed]]]);
    requireMainnet(rpc, genesisHash);
    if (access.isClosed) {
      throw new WalletClosedException('Solana wallet closed');
    }
    const send: SolanaPendingSend = {
      ...review,
      signature: base58.encode(signatures[0] ?? new Uint8Array()),
      transaction: base64.encode(bytes),
      lastValidHeight: Number(integerOf(height)) + blockhashLifetime,
      sentAt: Math.floor(clock.now() / 1_000),
      to: '',
      stakeKind: null,
      voter: null,
    };
    await delivery.record(send);
    try {
      if ((await delivery.broadcast(rpc, send, dappRefusal)) === 'expired') {
        throw new TransactionException('The Solana transaction expired before it went out');
      }
    } catch (error) {
      delivery.unfollow(send);
      throw error;
    }
    return send;
  }

  async #follow(rpc: SolanaRpc, send: SolanaPendingSend): Promise<void> {
    const { delivery } = this.#parts;
    try {
      if ((await delivery.follow(rpc, send)) === 'expired') {
        AppLogger.w(`Solana dApp transaction ${send.signature} expired`);
      }
    } catch (error) {
      AppLogger.w(`Solana dApp transaction ${send.signature}: ${error}`);
    }
    delivery.unfollow(send);
    rpc.close();
  }
}

function dappRefusal(error: unknown, answer: SolanaRpcException): TransactionException {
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

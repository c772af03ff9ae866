import type { DeviceClock } from '#/platform/clock/device_clock';
import { delay } from '#/toolkit/timers';
import { WalletClosedException } from '../../../error/exceptions';
import { BroadcastUncertainException, TransactionException } from '../../../error/transaction_errors';
import { jsonMember } from '../../../utils/json_member';
import { AppLogger } from '../../../utils/logger';
import { answerValue, confirmed, integerOf } from '../rpc/solana_answers';
import { type SolanaRpc, SolanaRpcException, SolanaTransportException } from '../rpc/solana_rpc';
import type { SolanaAccess } from '../solana_access';
import { solanaErrorKindOf } from '../solana_error_kind';
import type { SolanaPendingSend } from '../state/solana_pending_send';

const pollPauseMs = 400;
const resendPauseMs = 2_000;
const followLimitMs = 90_000;
/** JSON-RPC's "internal error": whoever answers so may have passed the transaction on before. */
const internalError = -32_603;

/** A transaction can expire: then it has done nothing and never will. */
export type SolanaOutcome = 'landed' | 'expired';

/** Words a node's refusal. `error` is what the network has against the transaction, or null. */
export type SolanaRefusalWording = (error: unknown, answer: SolanaRpcException) => Error;

interface SolanaDeliveryParts {
  readonly access: SolanaAccess;
  readonly clock: DeviceClock;
  /** A payment is on its way, which takes its amount off the balance. */
  readonly onRecorded: (send: SolanaPendingSend) => void;
  /** One has landed. */
  readonly onLanded: (send: SolanaPendingSend) => void;
  /** One has ended, so the chain has something new. */
  readonly onSettled: () => void;
}

/**
 * Brings signed transactions to the network and finds out what became of them. Each is on the disk before it leaves, so
 * that the next opening of the wallet knows of it.
 */
export class SolanaDelivery {
  readonly #parts: SolanaDeliveryParts;
  /** Whose sender waits for the end. Nobody else settles them. */
  readonly #followed = new Set<string>();
  readonly #landed = new Map<string, SolanaPendingSend>();

  constructor(parts: SolanaDeliveryParts) {
    this.#parts = parts;
  }

  /** By signature: what landed since the wallet was opened, until the activity shows it. */
  get landed(): ReadonlyMap<string, SolanaPendingSend> {
    return this.#landed;
  }

  /** The activity shows it. */
  forgetLanded(signature: string): void {
    this.#landed.delete(signature);
  }

  /** Those that a pass has to look after. */
  unfollowed(): readonly string[] {
    return [...this.#parts.access.state().pendingSends.keys()].filter(
      (signature) => !this.#followed.has(signature),
    );
  }

  /** From now on `send` counts as on its way, until `follow` or a pass has settled it. */
  async record(send: SolanaPendingSend): Promise<void> {
    const { access } = this.#parts;
    const { pendingSends } = access.state();
    this.#followed.add(send.signature);
    pendingSends.set(send.signature, send);
    try {
      await access.record();
    } catch (error) {
      pendingSends.delete(send.signature);
      this.#followed.delete(send.signature);
      if (error instanceof WalletClosedException) {
        throw error;
      }
      throw new TransactionException(
        `The Solana send could not be written down, so it did not go out: ${error}`,
      );
    }
    this.#parts.onRecorded(send);
  }

  /** Its sender doesn't wait any more: passes look after it, if it is still on its way. */
  unfollow({ signature }: SolanaPendingSend): void {
    this.#followed.delete(signature);
  }

  /** Hands it over. "landed" means that it may have arrived, which `follow` finds out. */
  async broadcast(
    rpc: SolanaRpc,
    send: SolanaPendingSend,
    refusal: SolanaRefusalWording,
  ): Promise<SolanaOutcome> {
    const { signature, transaction } = send;
    const options = { encoding: 'base64', preflightCommitment: 'confirmed', maxRetries: 0 };
    try {
      await rpc.request('sendTransaction', [transaction, options]);
    } catch (error) {
      if (error instanceof SolanaTransportException || isSilence(error)) {
        AppLogger.w(`Solana send ${signature}: no answer to the send: ${error}`);
        return 'landed';
      }
      if (!(error instanceof SolanaRpcException)) {
        throw error;
      }
      const kind = solanaErrorKindOf(error.transactionError);
      if (kind !== 'alreadyProcessed') {
        // Its record can't be taken back any more, so the next opening sends it again.
        this.#requireOpen(send);
        await this.#forget(send);
        if (kind === 'blockhashExpired') {
          return 'expired';
        }
        throw refusal(error.transactionError, error);
      }
    }
    return 'landed';
  }

  /** Waits for its end. Throws when it failed on the chain, and when nobody can tell. */
  async follow(rpc: SolanaRpc, send: SolanaPendingSend): Promise<SolanaOutcome> {
    const { clock, onSettled } = this.#parts;
    const { signature } = send;
    const start = clock.elapsed();
    let sentAt = start;
    for (;;) {
      await delay(pollPauseMs);
      this.#requireOpen(send);
      const state = await stateOf(rpc, send).catch((error) => ({ error }));
      const now = clock.elapsed();
      const isLate = now - start >= followLimitMs;
      if (state === 'confirmed') {
        await this.#land(send);
        AppLogger.i(`Solana send ${signature} confirmed`);
        onSettled();
        return 'landed';
      }
      if (state === 'failed') {
        await this.#forget(send);
        onSettled();
        throw new TransactionException(`The Solana send ${signature} failed on chain`);
      }
      if (state === 'expired') {
        await this.#forget(send);
        return 'expired';
      }
      if (isLate) {
        throw new BroadcastUncertainException(
          typeof state === 'string'
            ? `The Solana network shows ${signature} neither landed nor expired`
            : `No answer from the Solana network about ${signature}: ${state.error}`,
        );
      }
      if (typeof state === 'string' && now - sentAt >= resendPauseMs) {
        await resend(rpc, send);
        sentAt = clock.elapsed();
      }
    }
  }

  /**
   * Settles what no sender waits for, by what a pass was told: the answers to `signatures` and the height of the chain.
   * Gives whether anything changed.
   */
  async settle(
    rpc: SolanaRpc,
    signatures: readonly string[],
    statuses: readonly unknown[],
    height: bigint,
  ): Promise<boolean> {
    const { pendingSends } = this.#parts.access.state();
    let hasChanged = false;
    for (const [place, signature] of signatures.entries()) {
      const send = pendingSends.get(signature);
      if (!send || this.#followed.has(signature)) {
        continue;
      }
      const state = signatureStateOf(statuses[place]);
      const hasExpired = state === 'unknown' && BigInt(send.lastValidHeight) < height;
      if (state === 'confirmed' || state === 'failed' || hasExpired) {
        pendingSends.delete(signature);
        hasChanged = true;
      }
      if (state === 'confirmed') {
        this.#noteLanded(send);
        AppLogger.i(`Solana send ${signature} confirmed`);
      } else if (state === 'failed') {
        AppLogger.w(`Solana send ${signature} failed on chain`);
      } else if (hasExpired) {
        AppLogger.w(`Solana send ${signature} expired unsent`);
      } else {
        await resend(rpc, send);
      }
    }
    return hasChanged;
  }

  #requireOpen({ signature }: SolanaPendingSend): void {
    if (this.#parts.access.isClosed) {
      throw new BroadcastUncertainException(`The Solana wallet closed with ${signature} in flight`);
    }
  }

  async #land(send: SolanaPendingSend): Promise<void> {
    this.#noteLanded(send);
    await this.#forget(send);
  }

  #noteLanded(send: SolanaPendingSend): void {
    this.#landed.set(send.signature, send);
    this.#parts.onLanded(send);
  }

  async #forget({ signature }: SolanaPendingSend): Promise<void> {
    const { access } = this.#parts;
    // A closed wallet finds out at its next opening.
    if (!access.isClosed && access.state().pendingSends.delete(signature)) {
      await access.save();
    }
  }
}

type SignatureState = 'unknown' | 'processed' | 'confirmed' | 'failed';

export function signatureStateOf(status: unknown): SignatureState {
  const reached = jsonMember(status, 'confirmationStatus');
  if (reached === 'confirmed' || reached === 'finalized') {
    return (jsonMember(status, 'err') ?? null) === null ? 'confirmed' : 'failed';
  }
  return typeof status === 'object' && status !== null ? 'processed' : 'unknown';
}

async function stateOf(
  rpc: SolanaRpc,
  { lastValidHeight, signature }: SolanaPendingSend,
): Promise<SignatureState | 'expired'> {
  const [statuses, height] = await rpc.batch([
    ['getSignatureStatuses', [[signature]]],
    ['getBlockHeight', [confirmed]],
  ]);
  const state = firstState(statuses);
  if (state !== 'unknown' || integerOf(height) <= BigInt(lastValidHeight)) {
    return state;
  }
  // Nodes remember the latest signatures only, and have to look for the rest.
  const search = { searchTransactionHistory: true };
  const found = firstState(await rpc.request('getSignatureStatuses', [[signature], search]));
  return found === 'unknown' ? 'expired' : found;
}

function firstState(answer: unknown): SignatureState {
  const statuses = answerValue(answer);
  return signatureStateOf(Array.isArray(statuses) ? statuses[0] : null);
}

function isSilence(error: unknown): boolean {
  return (
    error instanceof SolanaRpcException &&
    error.transactionError === null &&
    (error.isGatewayTrouble ||
      error.code === internalError ||
      BroadcastUncertainException.looksLikeTimeout(error.message))
  );
}

async function resend(rpc: SolanaRpc, { signature, transaction }: SolanaPendingSend): Promise<void> {
  const options = { encoding: 'base64', skipPreflight: true, maxRetries: 0 };
  await rpc.request('sendTransaction', [transaction, options]).catch((error) => {
    AppLogger.d(`Solana send ${signature} sent again: ${error}`);
  });
}

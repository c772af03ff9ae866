import type { DeviceClock } from '#/platform/clock/device_clock';
import { WalletClosedException } from '../../../error/exceptions';
import { TransactionException } from '../../../error/transaction_errors';
import { jsonMember } from '../../../utils/json_member';
import { AppLogger } from '../../../utils/logger';
import { answerValue, confirmed, integerOrNull } from '../rpc/solana_answers';
import { requireMainnet } from '../rpc/solana_node';
import { naming } from '../rpc/solana_node_errors';
import type { SolanaRpc } from '../rpc/solana_rpc';
import type { SolanaAccess } from '../solana_access';
import type { SolanaPendingSend } from '../state/solana_pending_send';
import type { SolanaDelivery, SolanaOutcome } from './solana_delivery';
import type { SolanaSendPlan } from './solana_send_plan';
import { solanaSendRefusal } from './solana_send_refusals';
import type { SolanaSigner } from './solana_signer';
import type { StagedSolanaSend } from './staged_solana_send';

const mostTries = 3;

interface SolanaSendsParts {
  readonly access: SolanaAccess;
  readonly clock: DeviceClock;
  readonly delivery: SolanaDelivery;
  readonly signer: SolanaSigner;
}

/** Signs and sends what was staged. */
export class SolanaSends {
  readonly #parts: SolanaSendsParts;

  constructor(parts: SolanaSendsParts) {
    this.#parts = parts;
  }

  /** Gives the signature once the payment has landed. One that expired on its way is signed anew. */
  async send(staged: StagedSolanaSend): Promise<string> {
    const rpc = this.#parts.access.newRpc();
    try {
      return await naming('The Solana send did not go out', () => this.#send(rpc, staged));
    } finally {
      rpc.close();
    }
  }

  async #send(rpc: SolanaRpc, staged: StagedSolanaSend): Promise<string> {
    const { delivery } = this.#parts;
    for (let attempt = 1; attempt <= mostTries; attempt += 1) {
      const send = await this.#sign(rpc, staged, attempt === 1);
      await delivery.record(send);
      try {
        if ((await this.#deliver(rpc, send, staged)) === 'landed') {
          return send.signature;
        }
      } finally {
        delivery.unfollow(send);
      }
      AppLogger.w(`Solana send ${send.signature} expired unlanded (attempt ${attempt}/${mostTries})`);
    }
    throw new TransactionException(
      `The Solana network did not take the send in ${mostTries} tries; nothing was sent`,
    );
  }

  async #sign(rpc: SolanaRpc, staged: StagedSolanaSend, isFirst: boolean): Promise<SolanaPendingSend> {
    const { access, clock, signer } = this.#parts;
    const [answer, genesisHash] = await rpc.batch([
      ['getLatestBlockhash', [confirmed]],
      ...(isFirst ? [['getGenesisHash'] as const] : []),
    ]);
    if (isFirst) {
      requireMainnet(rpc, genesisHash);
    }
    const latest = answerValue(answer);
    const blockhash = jsonMember(latest, 'blockhash');
    const lastValidHeight = integerOrNull(jsonMember(latest, 'lastValidBlockHeight'));
    if (typeof blockhash !== 'string' || lastValidHeight === null) {
      throw new TransactionException('The Solana node sent no blockhash');
    }
    const { amount, asset, computeUnitLimit, fee, microLamportsPerUnit, plan, setup, to } = staged;
    const signed = await signer.signSend({ blockhash, computeUnitLimit, microLamportsPerUnit, plan });
    if (access.isClosed) {
      throw new WalletClosedException('Solana wallet closed');
    }
    return {
      signature: signed.signature,
      transaction: signed.encoded,
      lastValidHeight: Number(lastValidHeight),
      sentAt: Math.floor(clock.now() / 1_000),
      to,
      amount,
      fee,
      assetId: asset.id,
      setup,
      ...stakeStepOf(plan),
    };
  }

  async #deliver(
    rpc: SolanaRpc,
    send: SolanaPendingSend,
    { plan }: StagedSolanaSend,
  ): Promise<SolanaOutcome> {
    const { access, delivery } = this.#parts;
    const outcome = await delivery.broadcast(rpc, send, (error, answer) =>
      error === null
        ? new TransactionException(`The Solana network refused the send: ${answer}`)
        : solanaSendRefusal(error, plan, access.rentMinimum.known),
    );
    return outcome === 'landed' ? delivery.follow(rpc, send) : outcome;
  }
}

function stakeStepOf({ payment }: SolanaSendPlan): Pick<SolanaPendingSend, 'stakeKind' | 'voter'> {
  switch (payment.kind) {
    case 'sol':
    case 'token':
      return { stakeKind: null, voter: null };
    case 'stake':
      return { stakeKind: 'stake', voter: payment.vote };
    case 'unstake':
    case 'withdraw':
      return { stakeKind: payment.kind, voter: null };
  }
}

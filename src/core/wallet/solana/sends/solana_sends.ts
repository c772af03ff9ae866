import type { DeviceClock } from '#/platform/clock/device_clock';
import { delay } from '#/toolkit/timers';
import { WalletClosedException } from '../../../error/exceptions';
import { TransactionException } from '../../../error/transaction_errors';
import { jsonMember } from '../../../utils/json_member';
import { AppLogger } from '../../../utils/logger';
import type { PaymentWish } from '../../payments/payment_under_way';
import { whileWanted } from '../../payments/while_wanted';
import { answerValue, confirmed, integerOrNull } from '../rpc/solana_answers';
import { requireMainnet } from '../rpc/solana_node';
import { naming } from '../rpc/solana_node_errors';
import type { SolanaAccess } from '../solana_access';
import type { SolanaPendingSend } from '../state/solana_pending_send';
import { type SolanaPayments, sendSolanaPayment } from './solana_payments';
import type { SolanaSendPlan } from './solana_send_plan';
import { solanaSendRefusal } from './solana_send_refusals';
import type { SolanaSigner } from './solana_signer';
import type { StagedSolanaSend } from './staged_solana_send';

const mostTries = 3;
/** For a node that is a little behind. */
const mostSignatures = 10;
const blockTimeMs = 400;

interface SolanaSendsParts {
  readonly access: SolanaAccess;
  readonly clock: DeviceClock;
  readonly payments: SolanaPayments;
  readonly signer: SolanaSigner;
}

/** Signs and sends what was staged. */
export class SolanaSends {
  readonly #parts: SolanaSendsParts;

  constructor(parts: SolanaSendsParts) {
    this.#parts = parts;
  }

  /** Gives the signature once the payment has landed. One that can't arrive any more is signed anew. */
  async send(staged: StagedSolanaSend, wish: PaymentWish): Promise<string> {
    return naming('The Solana send did not go out', async () => {
      const { access, clock, payments } = this.#parts;
      const requireWanted = whileWanted(wish, clock);
      for (let attempt = 1; attempt <= mostTries; attempt += 1) {
        requireWanted();
        const send = await this.#signNew(staged, wish);
        await sendSolanaPayment(payments, send, (answer) =>
          answer.transactionError === null
            ? new TransactionException(`The Solana network refused the send: ${answer}`)
            : solanaSendRefusal(answer.transactionError, staged.plan, access.rentMinimum.known),
        );
        const fate = await payments.untilSettled(send);
        if (fate === 'failed') {
          throw new TransactionException(`The Solana send ${send.txId} failed on chain`);
        }
        if (fate !== 'void') {
          return send.txId;
        }
        AppLogger.w(`Solana send ${send.txId} expired unlanded (attempt ${attempt}/${mostTries})`);
      }
      throw new TransactionException(
        `The Solana network did not take the send in ${mostTries} tries; nothing was sent`,
      );
    });
  }

  /** Two equal payments with the same blockhash are one transaction, which the network takes once. */
  async #signNew(staged: StagedSolanaSend, wish: PaymentWish): Promise<SolanaPendingSend> {
    for (let attempt = 1; attempt <= mostSignatures; attempt += 1) {
      const send = await this.#sign(staged, wish);
      const { history, pendingSends } = this.#parts.access.state();
      if (!pendingSends.has(send.txId) && !history.some(({ sig }) => sig === send.txId)) {
        return send;
      }
      await delay(blockTimeMs);
    }
    throw new TransactionException('The Solana node gives out old blockhashes');
  }

  async #sign(staged: StagedSolanaSend, wish: PaymentWish): Promise<SolanaPendingSend> {
    const { access, clock, signer } = this.#parts;
    const rpc = await access.rpc();
    const [answer, genesisHash] = await rpc.batch([['getLatestBlockhash', [confirmed]], ['getGenesisHash']]);
    requireMainnet(rpc, genesisHash);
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
      txId: signed.signature,
      ...wish,
      fate: 'open',
      isUnclear: true,
      landedAt: null,
      transaction: signed.encoded,
      lastValidHeight: Number(lastValidHeight),
      sentAt: clock.now(),
      to,
      amount,
      fee,
      assetId: asset.id,
      setup,
      ...stakeStepOf(plan),
    };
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

import { base64 } from '@scure/base';
import type { DeviceClock } from '#/platform/clock/device_clock';
import { CoinType } from '../../../coins/coin_type';
import { BroadcastUncertainException } from '../../../error/transaction_errors';
import { jsonMember } from '../../../utils/json_member';
import { PaymentsUnderWay } from '../../payments/payments_under_way';
import { localSolanaTransfer } from '../history/local_solana_transfer';
import { answerValue, confirmed } from '../rpc/solana_answers';
import { type SolanaRpc, SolanaRpcException } from '../rpc/solana_rpc';
import type { SolanaAccess } from '../solana_access';
import { solanaErrorKindOf } from '../solana_error_kind';
import type { SolanaPendingSend } from '../state/solana_pending_send';
import { readSolanaPaymentNews } from './solana_payment_news';

export type SolanaPayments = PaymentsUnderWay<SolanaPendingSend>;

/** A signature is good for 150 blocks. */
const shortestLifeMs = 60_000;
/** JSON-RPC's own refusals: nobody has looked at the transaction. */
const unreadableCodes: ReadonlySet<number> = new Set([-32_600, -32_601, -32_602]);

interface SolanaPaymentsParts {
  readonly access: SolanaAccess;
  readonly clock: DeviceClock;
  readonly onNews: () => void;
  readonly onSettled: (send: SolanaPendingSend) => void;
}

export function solanaPayments({ access, clock, onNews, onSettled }: SolanaPaymentsParts): SolanaPayments {
  return new PaymentsUnderWay({
    coin: CoinType.solana,
    clock,
    book: {
      isClosed: () => access.isClosed,
      records: () => access.state().pendingSends,
      save: () => access.record(),
      rowOf: (send) => localSolanaTransfer(send, access.state().address),
    },
    handOver: async (send, isAgain) => handOver(await access.rpc(), send, isAgain),
    newsOf: (sends) => readSolanaPaymentNews(access, sends, clock.now()),
    shortestLifeMsOf: () => shortestLifeMs,
    onNews,
    onSettled,
  });
}

/** Hands it over for the first time. Gives false after a doubt: whoever waits until it is settled finds out. */
export async function sendSolanaPayment(
  payments: SolanaPayments,
  send: SolanaPendingSend,
  refusalOf: (answer: SolanaRpcException) => Error,
): Promise<boolean> {
  try {
    await payments.send(send);
    return true;
  } catch (error) {
    if (!(error instanceof BroadcastUncertainException)) {
      throw error instanceof SolanaRpcException && !error.isSilence ? refusalOf(error) : error;
    }
    return false;
  }
}

/** Nodes pass it on and forget it, so it is never kept. */
async function handOver(rpc: SolanaRpc, send: SolanaPendingSend, isAgain: boolean): Promise<false> {
  if (!isAgain) {
    await tryOut(rpc, send);
  }
  const options = { encoding: 'base64', skipPreflight: true, maxRetries: 0 };
  try {
    await rpc.request('sendTransaction', [send.transaction, options]);
  } catch (error) {
    if (!isAgain && error instanceof SolanaRpcException && unreadableCodes.has(error.code)) {
      throw error;
    }
    throw new BroadcastUncertainException(`No answer to the Solana send ${send.txId}: ${error}`);
  }
  return false;
}

/** Throws what the network has against it. The node gets no signatures, so it has nothing to pass on, whatever it says. */
async function tryOut(rpc: SolanaRpc, { to, transaction }: SolanaPendingSend): Promise<void> {
  const bytes = base64.decode(transaction);
  const [signatures = 0] = bytes;
  bytes.fill(0, 1, 1 + 64 * signatures);
  const options = { encoding: 'base64', sigVerify: false, ...confirmed };
  const trial = answerValue(await rpc.request('simulateTransaction', [base64.encode(bytes), options]));
  const refusal = jsonMember(trial, 'err') ?? null;
  const kind = refusal === null ? null : solanaErrorKindOf(refusal);
  // A node that doesn't know the blockhash may be behind, or ask others that are.
  const isFine = kind === null || kind === 'blockhashExpired';
  // A web page may have sent its transaction itself. The wallet's own would count for two orders.
  if (!isFine && !(kind === 'alreadyProcessed' && to === '')) {
    throw new SolanaRpcException(0, 'the transaction would fail', trial);
  }
}

import { jsonMember } from '../../../utils/json_member';
import type { PaymentNews } from '../../payments/payment_under_way';
import { answerValue, confirmed, integerOf, integerOrNull, listOf } from '../rpc/solana_answers';
import { type SolanaRpc, SolanaRpcException } from '../rpc/solana_rpc';
import type { SolanaAccess } from '../solana_access';
import type { SolanaPendingSend } from '../state/solana_pending_send';

/** For so many blocks after its last one, a payment could still be on a fork that a node doesn't see. */
const forkBlocks = 30;
/** For so many more, every node remembers what it has seen. Later it looks into its history, if it has one. */
const memoryBlocks = 90;
const dayMs = 86_400_000;

/** Where the chain is. */
interface Tip {
  readonly slot: bigint;
  readonly height: bigint;
}

interface StatusAnswer {
  readonly statuses: readonly unknown[];
  readonly slot: bigint;
  /** The height that its node had reached at least. */
  readonly height: bigint;
}

/**
 * What became of the wallet's payments. Several machines answer for one node, and some lag behind. So "nobody has seen it"
 * counts only from one that has seen the payment's last block itself.
 */
export async function readSolanaPaymentNews(
  access: SolanaAccess,
  sends: readonly SolanaPendingSend[],
  now: number,
): Promise<readonly PaymentNews<SolanaPendingSend>[]> {
  const rpc = await access.rpc();
  const ids = sends.map(({ txId }) => txId);
  const [recentAnswer, epochInfo] = await rpc.batch([
    ['getSignatureStatuses', [ids]],
    ['getEpochInfo', [confirmed]],
  ]);
  const tip = {
    slot: integerOf(jsonMember(epochInfo, 'absoluteSlot')),
    height: integerOf(jsonMember(epochInfo, 'blockHeight')),
  };
  const recent = statusesIn(recentAnswer, tip);
  const isMissed = (send: SolanaPendingSend, place: number) =>
    !recent.statuses[place] && isOver(send, tip.height);
  const history = sends.some(isMissed) ? await searchHistory(access, rpc, { ids, tip }) : null;
  const { slot: readAt } = access.state();
  return sends.map((send, place) => {
    const status = recent.statuses[place] ?? history?.statuses[place] ?? null;
    if (status !== null) {
      return newsIn(status, readAt);
    }
    const { fate, landedAt, lastValidHeight, sentAt } = send;
    const hasExpired = isOver(send, tip.height);
    if (fate === 'landed' && landedAt !== null && (hasExpired || recent.slot < landedAt)) {
      // Nobody undoes a block that was confirmed so long ago: the node has forgotten it, or hasn't heard of it yet.
      return { fate: hasExpired && isRead(landedAt, readAt) ? 'final' : 'landed', landedAt };
    }
    const isRemembered = tip.height <= BigInt(lastValidHeight + forkBlocks + memoryBlocks);
    const witness = history ?? (isRemembered ? recent : null);
    // Some will never be known. After a day their sender has looked for themselves.
    const isForgotten = hasExpired && now - sentAt >= dayMs;
    return { fate: isForgotten || (witness && isOver(send, witness.height)) ? 'void' : 'open' };
  });
}

/** Its last block lies so far back that no fork can bring it any more. */
function isOver({ lastValidHeight }: SolanaPendingSend, height: bigint): boolean {
  return height > BigInt(lastValidHeight + forkBlocks);
}

/** What the node and the service beside it find, which both have to miss a payment. Null when neither has a history. */
async function searchHistory(
  access: SolanaAccess,
  rpc: SolanaRpc,
  { ids, tip }: { readonly ids: readonly string[]; readonly tip: Tip },
): Promise<StatusAnswer | null> {
  const search = async (source: SolanaRpc) =>
    statusesIn(await source.request('getSignatureStatuses', [ids, { searchTransactionHistory: true }]), tip);
  const service = access.sideRpc();
  const [own, other] = await Promise.all([
    search(rpc).catch((error) => {
      if (error instanceof SolanaRpcException && !error.isSilence) {
        return null;
      }
      throw error; // It may have one, and is only too busy now.
    }),
    service && search(service).catch(() => null),
  ]);
  if (!own || !other) {
    return own ?? other;
  }
  const older = own.slot < other.slot ? own : other;
  return { ...older, statuses: ids.map((_, place) => own.statuses[place] ?? other.statuses[place]) };
}

/** Not every slot has a block, so a machine that is some slots behind is as many blocks behind at most. */
function statusesIn(answer: unknown, tip: Tip): StatusAnswer {
  const slot = integerOrNull(jsonMember(answer, 'context', 'slot')) ?? 0n;
  const lag = tip.slot > slot ? tip.slot - slot : 0n;
  return { statuses: listOf(answerValue(answer)), slot, height: tip.height - lag };
}

function newsIn(status: unknown, readAt: number | null): PaymentNews<SolanaPendingSend> {
  const landedAt = Number(integerOrNull(jsonMember(status, 'slot')) ?? 0);
  const reached = jsonMember(status, 'confirmationStatus');
  if (reached !== 'confirmed' && reached !== 'finalized') {
    return { fate: 'open' };
  }
  if ((jsonMember(status, 'err') ?? null) !== null) {
    return { fate: 'failed', landedAt };
  }
  return { fate: reached === 'finalized' && isRead(landedAt, readAt) ? 'final' : 'landed', landedAt };
}

/** Until the balances show a payment, its record tells what they lack. */
function isRead(landedAt: number, readAt: number | null): boolean {
  return readAt !== null && landedAt <= readAt;
}

/*
 * Prepares the acceptance of a swap proposal that arrives as hex. The wallet decodes it first, and
 * the sheet is filled from that answer, not from anything the page says about the amounts.
 * `readProposal` takes the two sides apart with `swapLegs` and turns each into one line with
 * `lineOf`. What cannot be read ends as a refusal before anybody is asked.
 */
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { AppLogger } from '#/core/utils/logger';
import { asOptionalBigInt, textOrEmpty } from '#/core/wallet/engine/engine_value';
import { CompanionRefusal } from '../companion_refusal';
import type { CompanionAmountLine } from '../companion_requests';
import { amountLineOf, describeCompanionAsset } from './companion_asset';
import type { PrepareOrder, SpendingScene } from './companion_order';

/** Takes a swap that somebody else has offered. */
export const prepareIonicSwapAccept: PrepareOrder = async (request, scene) => {
  const { wallet } = scene;
  // One object serves both the decoding and the acceptance, so the proposal that was shown is the
  // one that `run` accepts.
  const params = { hex_raw_proposal: textOrEmpty(request.hex_raw_proposal) };
  const { receive, send } = await readProposal(scene, params);
  return {
    spending: { kind: 'swapAccept', send, receive },
    run: () => wallet.invokeRaw('ionic_swap_accept_proposal', params),
    txId: ({ result_tx_id: txId }) => txId,
    failure: 'An error occurred while accepting ionic swap',
  };
};

async function readProposal(scene: SpendingScene, params: JsonObject) {
  try {
    const { proposal } = await scene.wallet.invokeRaw('ionic_swap_get_proposal_info', params);
    if (!isJsonObject(proposal)) {
      throw new TypeError('Invalid swap proposal');
    }
    // The wallet that accepts is the finalizer, so it receives `to_finalizer` and gives
    // `to_initiator`, the reverse of the side that made the offer.
    const received = swapLegs(proposal.to_finalizer);
    const given = swapLegs(proposal.to_initiator);
    // Counted after the legs of zero are gone: amounts 0 and 7 pass as one leg, 3 and 7 are
    // refused. The sheet has one line for each side, and `lineOf` reads the first leg alone, so a
    // second one would go unseen.
    if (received.length > 1 || given.length > 1) {
      AppLogger.w('Companion IONIC_SWAP_ACCEPT: more than one asset on a side');
      throw new CompanionRefusal('Swap proposals with more than one asset on a side are not supported');
    }
    return { receive: await lineOf(scene, received), send: await lineOf(scene, given) };
  } catch (error) {
    // A refusal keeps its own text for the page; other errors, such as the TypeErrors of the
    // helpers, are logged and become one general refusal.
    if (error instanceof CompanionRefusal) {
      throw error;
    }
    AppLogger.w(`Companion IONIC_SWAP_ACCEPT proposal decode failed: ${error}`);
    throw new CompanionRefusal('Failed to fetch proposal or assets info');
  }
}

interface SwapLeg {
  readonly id: string;
  readonly amount: bigint;
}

/** What one side gets: all that is more than nothing, or else the first. */
function swapLegs(side: unknown): readonly SwapLeg[] {
  const legs = (Array.isArray(side) ? side : []).map((leg: unknown) => {
    // An amount written as a string becomes null here and so makes the whole proposal invalid, as
    // a negative one does.
    const amount = isJsonObject(leg) && typeof leg.amount !== 'string' ? asOptionalBigInt(leg.amount) : null;
    if (!isJsonObject(leg) || amount === null || amount < 0n) {
      throw new TypeError('Invalid swap proposal');
    }
    return { id: textOrEmpty(leg.asset_id), amount };
  });
  if (legs.length === 0) {
    throw new TypeError('Invalid swap proposal');
  }
  const real = legs.filter(({ amount }) => amount > 0n);
  return real.length > 0 ? real : legs.slice(0, 1);
}

async function lineOf({ gateway }: SpendingScene, [leg]: readonly SwapLeg[]): Promise<CompanionAmountLine> {
  const asset = leg ? await describeCompanionAsset(gateway, leg.id) : null;
  if (!leg || !asset) {
    throw new TypeError('One or both assets not found');
  }
  return amountLineOf(leg.amount, asset);
}

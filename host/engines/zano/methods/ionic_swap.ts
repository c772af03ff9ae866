/*
 * Lets two wallets exchange assets in one transaction. The initiator picks coins for its side and
 * writes them with the terms into a signed hex text; nothing moves yet. The finalizer reads that
 * text, makes sure that it is meant for this wallet, still in time and still backed by unspent
 * coins, then adds coins of its own. `readTerms` is used on both sides, so both reckon the same
 * amounts from one proposal.
 */
import { zanoAssetId } from '#/core/assets/zano_asset_id';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { EngineRefusal } from '../../engine_refusal';
import type { PracticeWallet } from '../practice_wallet';
import { amountIn, assetAmountIn, feeIn, objectsIn, textIn } from '../read_params';
import { spendCoins } from '../spend_coins';
import { readSwapOffer, writeSwapOffer } from '../swap_offer';
import type { TransactionRequest } from '../transaction';

export async function generateSwapProposal(wallet: PracticeWallet, params: JsonObject) {
  const proposal = isJsonObject(params.proposal) ? params.proposal : {};
  const { given } = readTerms(proposal);
  const { inputs } = await wallet.spend(given);
  const offer = {
    initiator: wallet.keys.address,
    destination: textIn(params, 'destination_address'),
    coins: inputs,
    proposal,
  };
  return { hex_raw_proposal: writeSwapOffer(offer, wallet.keys) };
}

export function describeSwapProposal(_: PracticeWallet, params: JsonObject) {
  const { proposal } = readSwapOffer(textIn(params, 'hex_raw_proposal'));
  return { proposal };
}

/** Adds the own side to a proposal: both move in one transaction. */
export async function draftSwap(
  wallet: Pick<PracticeWallet, 'keys' | 'coinsOf' | 'spend'>,
  params: JsonObject,
): Promise<TransactionRequest> {
  const { initiator, destination, coins, proposal } = readSwapOffer(textIn(params, 'hex_raw_proposal'));
  const { address } = wallet.keys;
  // An empty destination leaves the offer open to any wallet but the initiator's own.
  if (initiator === address || (destination !== '' && destination !== address)) {
    throw new EngineRefusal('the swap proposal is for another wallet');
  }
  const { fee, expires, toInitiator, toFinalizer, given } = readTerms(proposal);
  // The proposal counts in seconds, the clock in milliseconds.
  if (expires !== 0 && expires * 1000 < Date.now()) {
    throw new EngineRefusal('the swap proposal has expired');
  }
  // The offer holds ids only, so the coins are looked up anew; one spent since then is missing and
  // makes the count fall short.
  const offered = (await wallet.coinsOf(initiator)).filter(({ id }) => coins.includes(id));
  if (offered.length < coins.length) {
    throw new EngineRefusal('the swap proposal no longer holds: its coins are spent');
  }
  const theirs = spendCoins(offered, given);
  // The fee isn't in here: it is part of `given`, so the initiator's coins cover it and the
  // finalizer pays just what the terms ask.
  const own = await wallet.spend(toInitiator);
  return {
    payer: initiator,
    fee,
    inputs: [...theirs.inputs, ...own.inputs],
    outputs: [
      ...toInitiator.map((amount) => ({ owner: initiator, ...amount })),
      ...toFinalizer.map((amount) => ({ owner: address, ...amount })),
      ...theirs.change,
      ...own.change,
    ],
  };
}

/** What a proposal says that each side gives. */
export function readTerms(proposal: JsonObject) {
  const fee = feeIn(proposal, 'fee_paid_by_a');
  const toInitiator = objectsIn(proposal, 'to_initiator').map(assetAmountIn);
  const toFinalizer = objectsIn(proposal, 'to_finalizer').map(assetAmountIn);
  return {
    fee,
    /** Seconds since 1970; 0 for never. */
    expires: Number(amountIn(proposal, 'expiration_time')),
    toInitiator,
    toFinalizer,
    /** By the initiator. */
    given: [...toFinalizer, { assetId: zanoAssetId, amount: fee }],
  };
}

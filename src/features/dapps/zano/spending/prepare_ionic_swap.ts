/*
 * Prepares a swap proposal for one counterparty. Each side is resolved by `legOf` into an asset
 * and an atomic amount, and those two pairs supply both the sheet and the engine call. The order
 * has no `txId`, because `run` only makes a proposal.
 */
import { ZanoProtocol } from '#/core/money/coin_protocol';
import { textOrEmpty } from '#/core/wallet/engine/engine_value';
import { engineAmount } from '#/core/wallet/zano/engine_amount';
import { parseDecimalAmount } from '../companion_amounts';
import { CompanionRefusal } from '../companion_refusal';
import { amountLineOf, describeCompanionAsset } from './companion_asset';
import type { PrepareOrder, SpendingScene } from './companion_order';
import { mixinFor } from './mixin_for';
import { networkFeeLine } from './zano_amounts';

/** Offers a swap of what the page calls the current asset for the destination asset. */
export const prepareIonicSwap: PrepareOrder = async (request, scene) => {
  const { wallet } = scene;
  const received = await legOf(scene, request.destinationAssetID, request.destinationAssetAmount);
  const given = await legOf(scene, request.currentAssetID, request.currentAssetAmount);
  const counterparty = textOrEmpty(request.destinationAddress);
  const { expirationTimestamp: expiry } = request;
  // Zero stands for no expiry time given: 1700.9 becomes 1700, while -5, NaN, a string or a
  // missing value become 0.
  const expires = typeof expiry === 'number' && expiry > 0 ? Math.trunc(expiry) : 0;
  const mixins = await mixinFor(wallet);
  return {
    spending: {
      kind: 'ionicSwap',
      send: amountLineOf(given.atomic, given.asset),
      receive: amountLineOf(received.atomic, received.asset),
      counterparty,
      expires,
      fee: networkFeeLine,
    },
    // The sides are named from the engine's view: this wallet is the initiator, so what it
    // receives goes under `to_initiator` and what it gives under `to_finalizer`. Exchanging them
    // would turn the swap round against what the sheet shows.
    run: async () =>
      wallet.invokeRaw('ionic_swap_generate_proposal', {
        proposal: {
          to_initiator: [{ asset_id: received.asset.id, amount: engineAmount(received.atomic, 'amount') }],
          to_finalizer: [{ asset_id: given.asset.id, amount: engineAmount(given.atomic, 'amount') }],
          mixins,
          fee_paid_by_a: ZanoProtocol.feeAtomic,
          expiration_time: expires,
        },
        destination_address: counterparty,
      }),
    failure: 'An error occurred while creating ionic swap',
  };
};

async function legOf({ gateway }: SpendingScene, id: unknown, amount: unknown) {
  const asset = await describeCompanionAsset(gateway, textOrEmpty(id));
  const atomic = asset && parseDecimalAmount(amount, asset.decimals, { truncate: true });
  // `!atomic` catches 0n as well as null, so a side of nothing is refused here, unlike in a
  // transfer, which tests for null alone.
  if (!asset || !atomic) {
    throw new CompanionRefusal('Failed to fetch one or both of assets');
  }
  return { asset, atomic };
}

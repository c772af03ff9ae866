/*
 * Drafts a transaction that destroys an amount of an asset: the amount is passed as burned and
 * gets no owner. An amount of ZANO goes along as an output only if an address is named to receive
 * it.
 */
import { zanoAssetId } from '#/core/assets/zano_asset_id';
import type { JsonObject } from '#/core/utils/json_object';
import { EngineRefusal } from '../../engine_refusal';
import type { PracticeWallet } from '../practice_wallet';
import { amountIn, assetIn, feeIn, payeeIn } from '../read_params';

export async function draftBurn(wallet: PracticeWallet, params: JsonObject) {
  const burned = { assetId: assetIn(params).id, amount: amountIn(params, 'burn_amount') };
  if (burned.amount === 0n) {
    throw new EngineRefusal('there is nothing to burn');
  }
  const native = { assetId: zanoAssetId, amount: amountIn(params, 'native_amount') };
  const outputs = params.point_tx_to_address
    ? [{ owner: payeeIn(params, 'point_tx_to_address').owner, ...native }]
    : [];
  return wallet.draft({ outputs, burned: [burned], fee: feeIn(params) });
}

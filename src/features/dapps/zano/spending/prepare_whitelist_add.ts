/*
 * Prepares the adding of an asset to the wallet's whitelist. The asset is looked up first, and the
 * id from that description, not the page's own text, goes to the engine. The sheet gets the id
 * only if the asset is unverified.
 */
import { textOrEmpty } from '#/core/wallet/engine/engine_value';
import { CompanionRefusal } from '../companion_refusal';
import { describeCompanionAsset } from './companion_asset';
import type { PrepareOrder } from './companion_order';

export const prepareWhitelistAdd: PrepareOrder = async (request, { gateway, wallet }) => {
  const asset = await describeCompanionAsset(gateway, textOrEmpty(request.asset_id));
  if (!asset) {
    throw new CompanionRefusal('Failed to fetch asset');
  }
  const { fullName, id, isVerified, ticker } = asset;
  return {
    spending: { kind: 'whitelistAdd', fullName, ticker, unverifiedId: isVerified ? null : id },
    run: () => wallet.invokeRaw('assets_whitelist_add', { asset_id: id }),
    failure: 'An error occurred while finalize add asset to whitelist',
  };
};

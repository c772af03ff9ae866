import { AssetRegistry } from '#/core/assets/asset_registry';
import type { TokenIntent } from './token_intent';

/**
 * Who may spend what somebody has none of may have another use for it: in some contracts that lets them take all that was
 * lent there, or borrow in the person's name.
 */
export function isOddAllowance(intent: TokenIntent, holdings?: ReadonlyMap<string, bigint>): boolean {
  return (
    intent.kind === 'tokenApprove' &&
    !intent.adds &&
    intent.amount > 0n &&
    holdings?.get(intent.assetId) === 0n &&
    !AssetRegistry.verifiedAsset(intent.assetId)
  );
}

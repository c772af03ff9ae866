import { AssetRegistry } from '#/core/assets/asset_registry';
import { unknownHolding } from '../frame/dapp_approval_request';
import type { TokenIntent } from './token_intent';

/** Whether more can come of it than its rows say. */
export function isOddCall(intent: TokenIntent, holdings?: ReadonlyMap<string, bigint>): boolean {
  const { amount, assetId, isOdd = false, kind, token } = intent;
  const decimals = token?.decimals ?? intent.decimals ?? 0;
  const held = holdings?.get(assetId) ?? unknownHolding;
  // More can have come since anybody looked.
  const isUnsure = held === unknownHolding || AssetRegistry.verifiedAsset(assetId) !== null;
  // No token lets anybody pay more than they have. At a lender they borrow the rest. Collectibles have no decimals.
  const borrows = kind === 'tokenTransfer' && decimals > 0 && !isUnsure && amount > held;
  return isOdd || borrows;
}

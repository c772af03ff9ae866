import type { Asset } from '#/core/assets/asset';
import { AssetRegistry } from '#/core/assets/asset_registry';
import { isEffectivelyUnlimitedAllowance } from './is_effectively_unlimited_allowance';
import type { TokenCall } from './token_call_of';
import type { TokenIntent } from './token_intent';

/** As the chain writes them. */
interface TokenCallNames {
  /** The token's. */
  readonly contract: string;
  readonly assetId: string;
  /** Who gets the tokens, or may spend them. */
  readonly account: string;
}

/**
 * What people read of a call. Nearly all contracts read nothing but the arguments, so these stand there whatever a page has
 * written behind them. But one that the app doesn't know may find another account there.
 */
export function tokenIntentOf(call: TokenCall, names: TokenCallNames, tokens: readonly Asset[]): TokenIntent {
  const isSure = call.isExact || AssetRegistry.verifiedAsset(names.assetId) !== null;
  const intent = intentOf(call, names, tokens);
  return isSure && !call.hasMessage ? intent : { ...intent, isOdd: true };
}

function intentOf(
  { adds, amount, kind, number, takesBack }: TokenCall,
  { account, assetId, contract }: TokenCallNames,
  tokens: readonly Asset[],
): TokenIntent {
  const token = tokens.find(({ id }) => id === assetId) ?? null;
  return kind === 'transfer'
    ? { kind: 'tokenTransfer', contract, assetId, to: account, amount, number, token }
    : {
        kind: 'tokenApprove',
        contract,
        assetId,
        spender: account,
        amount,
        ...(adds && { adds: true }),
        ...(takesBack && { number: null }),
        unlimited: isEffectivelyUnlimitedAllowance(amount),
        token,
      };
}

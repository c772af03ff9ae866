import { Asset } from '#/core/assets/asset';
import { AssetRegistry } from '#/core/assets/asset_registry';
import type { TokenDirectoryOps } from '#/core/wallet/wallet_capabilities';
import { withTimeLimit } from '#/toolkit/timers';

const longestReadMs = 3_000;

/** What a page asks for, as far as it concerns a token. */
interface TokenQuestion {
  readonly kind: string;
  /** Null for a token that the wallet doesn't know. */
  readonly token?: Asset | null;
  readonly ofToken?: TokenQuestion | null;
  readonly contract?: string;
}

/**
 * With the decimals that the token's contract has, by which people read the amount. Tokens that the user added come from
 * backups too, and those may be a stranger's. Where nobody can tell, the wallet doesn't know the token. Collectibles have none.
 */
export async function withTrueDecimals<Intent extends TokenQuestion>(
  wallet: Pick<TokenDirectoryOps, 'describeTokenContract'>,
  intent: Intent,
  limitMs = longestReadMs,
): Promise<Intent> {
  const { contract = '', ofToken, token } = intent;
  if (ofToken) {
    return { ...intent, ofToken: await withTrueDecimals(wallet, ofToken, limitMs) };
  }
  if (token === undefined || (token && AssetRegistry.verifiedAsset(token.id))) {
    return intent;
  }
  const info = await withTimeLimit(wallet.describeTokenContract(contract), limitMs, () => null).catch(
    () => null,
  );
  return token && info
    ? { ...intent, token: new Asset({ ...token, decimals: info.decimals ?? token.decimals }) }
    : { ...intent, token: null, decimals: info?.isToken ? info.decimals : undefined };
}

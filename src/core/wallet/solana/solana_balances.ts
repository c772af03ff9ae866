import { AssetBalance } from '../../assets/asset_balance';
import { sol } from './sends/solana_send_refusals';
import type { SolanaAccess } from './solana_access';
import { availableLamports, availableTokens } from './state/solana_holdings';

/** What the wallet can spend, by asset id: what the last pass read, less what has left since. */
export function solanaBalances(access: SolanaAccess): ReadonlyMap<string, AssetBalance> {
  const state = access.state();
  const tokens = [...access.tokens()].map(
    ([mint, asset]) => [asset, availableTokens(state, mint, asset.id)] as const,
  );
  return new Map(
    [[sol, availableLamports(state)] as const, ...tokens].map(([asset, amount]) => [
      asset.id,
      new AssetBalance({ asset, total: amount, unlocked: amount }),
    ]),
  );
}

import { verifiedAssets } from '#/core/assets/verified_assets';
import { type CoinName, CoinType } from '#/core/coins/coin_type';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import type { ContractChain } from '../services/contract_chain';
import type { PayingChain, ReceivedPayment } from '../services/paying_chain';

/** Those that run. On the others nothing can be seen, and payments are only told. */
export type PayingChains = Readonly<Partial<Record<CoinName, PayingChain>>> & {
  readonly ethereum?: PayingChain & ContractChain;
  readonly tron?: PayingChain & ContractChain;
};

/** What is paid on one side of a swap. */
export interface SwapSide {
  readonly asset: SwapAsset;
  readonly chain: PayingChain | null;
  /** Null: the chain's own coin. */
  readonly contract: string | null;
}

export function swapSideOf(asset: SwapAsset, chains: PayingChains): SwapSide {
  const coin = CoinType.values.find(({ ticker }) => ticker === asset.network);
  const chain = (coin && chains[coin.name]) ?? null;
  if (!coin || !chain || asset.ticker === coin.ticker) {
    return { asset, chain, contract: null };
  }
  const token = verifiedAssets.find(
    (known) => known.chain === coin.name && known.ticker.toUpperCase() === asset.ticker,
  );
  // On a practice chain there are only the tokens that our wallets know.
  return token?.decimals === asset.decimals
    ? { asset, chain, contract: token.contract ?? token.id }
    : { asset, chain: null, contract: null };
}

/** What has come to an address of this side, in its asset. The oldest first. */
export async function receivedAt(
  { chain, contract }: SwapSide,
  address: string,
): Promise<readonly ReceivedPayment[]> {
  const payments = (await chain?.received(address)) ?? [];
  // Hexadecimal addresses are written in two ways.
  return payments.filter((payment) => payment.contract?.toLowerCase() === contract?.toLowerCase());
}

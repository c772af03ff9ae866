import type { CoinType } from '../coins/coin_type';
import { namedAsset } from './named_asset';
import { PaymentLinkError } from './payment_link_error';

/** For formats that leave no room for what a link calls a token: its amount is none of the chain's own coin. */
export function refuseOtherAssets(coin: CoinType, parameters: ReadonlyMap<string, string>): void {
  const named = namedAsset(coin, parameters);
  if (named !== null && named !== coin.ticker) {
    throw new PaymentLinkError('unsupportedRequirement');
  }
}

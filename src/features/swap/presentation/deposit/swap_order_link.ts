import { explorer } from '#/core/address/block_explorer';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { SwapRoute } from '#/core/swaps/swap_route';
import type { ProviderOrder } from '../../domain/orders/provider_order';

/** Where everybody can see the order or its payout. Null: nowhere. */
export function swapOrderLink(
  { explorerUrl, payoutHash, status }: ProviderOrder,
  to: SwapAsset,
): string | null {
  if (explorerUrl !== '') {
    return URL.canParse(explorerUrl) && isWebPage(new URL(explorerUrl)) ? explorerUrl : null;
  }
  const coin = SwapOrderStatus.isOk(status) && payoutHash !== '' ? SwapRoute.walletCoinFor(to) : null;
  const site = coin && explorer(coin);
  return site?.exists ? site.txUri(payoutHash) : null;
}

/** Names under ".invalid" stand for sites that nobody has named yet. */
function isWebPage({ hostname, protocol }: URL): boolean {
  return /^https?:$/.test(protocol) && !hostname.endsWith('.invalid');
}

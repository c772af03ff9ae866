import type { OrderKind } from './order_kind';
import type { ErrandKind } from './order_run';
import { PrivatePaymentErrand } from './private_payment_errand';
import { SaleErrand } from './sale_errand';
import { SwapErrand } from './swap_errand';

export const errandKinds: Readonly<Record<OrderKind, ErrandKind>> = {
  swaps: {
    chains: ['bitcoin', 'ethereum', 'zano', 'bitcoin-cash', 'tron', 'solana', 'zcash'],
    requests: ['quotes', 'create', 'create', 'status', 'status'],
    start: (scene) => new SwapErrand(scene),
  },
  'private-payments': {
    chains: ['zano'],
    requests: [
      'bridge/fee-estimate',
      'bridge/initiate-swap-route',
      'bridge/swap-route',
      'bridge/swap-session',
    ],
    start: PrivatePaymentErrand.start,
  },
  sales: {
    chains: ['bitcoin', 'ethereum', 'tron', 'bitcoin-cash'],
    requests: ['ramp/config', 'ramp/url', 'ramp/order', 'ramp/order'],
    start: (scene) => new SaleErrand(scene),
  },
};

/*
 * Ties each kind of order to the wallets that can do it, the service requests that may fail in its
 * run, and the function that starts its errand. The single kinds are written out, and the mixed
 * kind is built from them, so what changes there changes here too.
 */
import { MixedErrand } from './mixed_errand';
import type { OrderKind } from './order_kind';
import type { ErrandKind } from './order_run';
import { PrivatePaymentErrand } from './private_payment_errand';
import { SaleErrand } from './sale_errand';
import { SwapErrand } from './swap_errand';

const errandKindsAlone: Readonly<Record<Exclude<OrderKind, 'mixed-orders'>, ErrandKind>> = {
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

const { 'private-payments': privatePayments, sales, swaps } = errandKindsAlone;

export const errandKinds: Readonly<Record<OrderKind, ErrandKind>> = {
  ...errandKindsAlone,
  'mixed-orders': {
    chains: [...sales.chains, ...privatePayments.chains],
    requests: [...swaps.requests, ...sales.requests, ...privatePayments.requests],
    // A zano wallet swaps and pays privately, and any other one swaps and sells. Both errands get
    // the same scene, so they share its server, book and wallet.
    async start(scene, phone) {
      const other = phone.wallet.coin.name === 'zano' ? privatePayments : sales;
      return new MixedErrand(scene, [await swaps.start(scene, phone), await other.start(scene, phone)]);
    },
  },
};

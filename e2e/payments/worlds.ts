import type { PaymentWorld } from './payment_world';

/** By the name that `npm run payments` knows. */
type PaymentWorlds = Readonly<Record<string, () => Promise<PaymentWorld>>>;

export const paymentWorlds: PaymentWorlds = {
  bitcoin: async () => (await import('./utxo_world')).startUtxoPayments('bitcoin'),
  'bitcoin-cash': async () => (await import('./utxo_world')).startUtxoPayments('bitcoinCash'),
  ethereum: async () => (await import('./ethereum_world')).startEthereumPayments(),
  // Its local chain isn't made for Windows.
  ...(process.platform !== 'win32' && {
    solana: async () => (await import('./solana_world')).startSolanaPayments(),
  }),
  tron: async () => (await import('./tron_world')).startTronPayments(),
  zano: async () => (await import('./zano_world')).startZanoPayments(),
  zcash: async () => (await import('./zcash_world')).startZcashPayments(),
};

/** Played only by name. */
export const slowPaymentWorlds: PaymentWorlds = {
  monero: async () => (await import('./monero_world')).startMoneroPayments(),
};

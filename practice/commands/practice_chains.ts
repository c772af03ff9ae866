import type { PracticeChain } from './practice_chain';

/** By the name that the command takes. Each is loaded only when it is asked, because some bring large libraries. */
export const practiceChains: Readonly<Record<string, () => Promise<PracticeChain>>> = {
  zano: async () => (await import('./zano_practice')).zanoPractice,
  zcash: async () => (await import('./zcash_practice')).zcashPractice,
  monero: async () => (await import('./monero_practice')).moneroPractice,
  bitcoin: async () => (await import('./bitcoin_practice')).bitcoinPractice,
  'bitcoin-cash': async () => (await import('./bitcoin_practice')).bitcoinCashPractice,
  ethereum: async () => (await import('./ethereum_practice')).ethereumPractice,
  tron: async () => (await import('./tron_practice')).tronPractice,
  solana: async () => (await import('./solana_practice')).solanaPractice,
};

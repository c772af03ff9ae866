import { nativeAsset } from '../assets/native_asset';
import type { CoinName, CoinType } from '../coins/coin_type';
import { confirmationThresholdFor } from '../wallet/confirmation_threshold';

/** How payments settle on a chain. */
export interface Settlement {
  /** The confirmations from which on the money can be spent. */
  readonly spendableAt: number;
  /** The confirmations from which on nothing undoes the payment. */
  readonly finalAt: number;
  readonly secondsPerBlock: number;
}

const blocks: Record<CoinName, Omit<Settlement, 'finalAt'>> = {
  zano: { spendableAt: 10, secondsPerBlock: 60 },
  monero: { spendableAt: 10, secondsPerBlock: 120 },
  bitcoin: { spendableAt: 1, secondsPerBlock: 600 },
  ethereum: { spendableAt: 1, secondsPerBlock: 12 },
  zcash: { spendableAt: 1, secondsPerBlock: 75 },
  tron: { spendableAt: 1, secondsPerBlock: 3 },
  bitcoinCash: { spendableAt: 0, secondsPerBlock: 600 },
  solana: { spendableAt: 1, secondsPerBlock: 1 },
};

export function settlementOf(coin: CoinType): Settlement {
  return { ...blocks[coin.name], finalAt: confirmationThresholdFor(nativeAsset(coin)) };
}

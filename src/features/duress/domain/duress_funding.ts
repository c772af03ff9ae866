import type { CoinName, CoinType } from '#/core/coins/coin_type';

const senderIsPublic: Record<CoinName, boolean> = {
  zano: false,
  monero: false,
  bitcoin: true,
  ethereum: true,
  zcash: false,
  tron: true,
  bitcoinCash: true,
  solana: true,
};

/** Whether a payment from the real wallet would show everybody that the decoy belongs to the same person. */
export function duressFundingIsPublic(coin: CoinType): boolean {
  return senderIsPublic[coin.name];
}

import { unusedEvmAddress } from '#/core/address/codecs/unused_evm_address';
import { unusedSolanaAddress } from '#/core/address/codecs/unused_solana_address';
import { unusedTronAddress } from '#/core/address/codecs/unused_tron_address';
import { CoinType } from '#/core/coins/coin_type';

/** Whom a draft pays that only asks for the fee: chains with accounts don't take a payment to oneself. */
export function feeProbeAddressFor(coin: CoinType, ownAddress: string): string {
  switch (coin) {
    case CoinType.ethereum:
      return unusedEvmAddress();
    case CoinType.tron:
      return unusedTronAddress();
    case CoinType.solana:
      return unusedSolanaAddress();
    default:
      return ownAddress.trim();
  }
}

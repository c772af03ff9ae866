import { isValidSolanaAddress } from '../../address/codecs/is_valid_solana_address';

/** The mint in a token's asset id; null for SOL and for assets of other chains. */
export function solanaMintOf(assetId: string): string | null {
  const mint = /^solana:(\S+)$/.exec(assetId)?.[1];
  return mint !== undefined && isValidSolanaAddress(mint) ? mint : null;
}

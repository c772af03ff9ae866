import { exactAmount } from './exact_amount';

/** Solana Pay. `mint` is null for SOL, whose bare address says as much as a link without an amount. */
export function buildSolanaPaymentUri(
  address: string,
  amount: string,
  decimals: number,
  mint: string | null,
): string {
  const exact = exactAmount(amount, decimals);
  const parameters = [...(exact ? [`amount=${exact.text}`] : []), ...(mint ? [`spl-token=${mint}`] : [])];
  return parameters.length > 0 ? `solana:${address}?${parameters.join('&')}` : address;
}

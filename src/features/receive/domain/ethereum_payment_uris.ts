import { exactAmount } from './exact_amount';

/** EIP-681, with the amount in wei. */
export function buildEthereumPaymentUri(address: string, amount: string): string {
  const exact = exactAmount(amount, 18);
  return `ethereum:${address}${exact ? `?value=${exact.atomic}` : ''}`;
}

/** The call of the token's contract that pays the address. */
export function buildEthereumTokenPaymentUri(
  address: string,
  amount: string,
  contract: string,
  decimals: number,
): string {
  const exact = exactAmount(amount, decimals);
  return `ethereum:${contract}/transfer?address=${address}${exact ? `&uint256=${exact.atomic}` : ''}`;
}

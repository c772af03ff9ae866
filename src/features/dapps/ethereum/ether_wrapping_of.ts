/** The contract in which ether becomes a token that markets take, one for one, and ether again. */
const wrapper = '0xc02aaa39b223fe8d0a0e5c4f27ead9083c756cc2';

export interface EtherWrapping {
  readonly amount: bigint;
  /** What goes in. As much of the other comes out, for whoever calls. */
  readonly from: 'ETH' | 'WETH';
}

/** By call data in hexadecimal, without "0x" and in small letters. Null for any other call. */
export function etherWrappingOf(data: string, to: string, value: bigint): EtherWrapping | null {
  if (to.toLowerCase() !== wrapper) {
    return null;
  }
  if (data === 'd0e30db0' && value > 0n) {
    return { amount: value, from: 'ETH' };
  }
  const [, amount] = /^2e1a7d4d([\da-f]{64})$/.exec(data) ?? [];
  return amount !== undefined && value === 0n ? { amount: BigInt(`0x${amount}`), from: 'WETH' } : null;
}

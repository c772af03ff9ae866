export const kWeiPerGwei = 1_000_000_000;

export function weiFromGwei(gwei: number): bigint {
  return BigInt(Math.round(gwei * kWeiPerGwei));
}

export function gweiFromWei(wei: bigint): number {
  return Number(wei) / kWeiPerGwei;
}

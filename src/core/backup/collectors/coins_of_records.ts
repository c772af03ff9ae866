export const coinNotSupported = 'coin not supported by this build';

/** The first versions of the app drop what they have of any other coin when they write a backup. */
const coinsOfBuild1: readonly unknown[] = ['zano', 'monero', 'bitcoin', 'ethereum', 'zcash'];

export function isCoinOfBuild1(coin: unknown): boolean {
  return coinsOfBuild1.includes(coin);
}

import { createWalletKeys, MoneroNetworkType } from 'monero-ts';

/** The order of the group that the keys are numbers of. */
const order = 2n ** 252n + 27742317777372353535851937790883648493n;

/**
 * The phrase that gives this wallet only together with the offset. The library can take an offset away from a phrase but
 * can't add one. What it takes away is a number that depends on the offset alone, so the key is moved as far the other way.
 */
export async function offsetSeed(seed: string, seedOffset: string): Promise<string> {
  const make = (keys: object) =>
    createWalletKeys({ ...keys, networkType: MoneroNetworkType.MAINNET, proxyToWorker: false });
  const plain = await make({ seed });
  const language = await plain.getSeedLanguage();
  const key = toNumber(await plain.getPrivateSpendKey());
  const taken = toNumber(await (await make({ seed, seedOffset })).getPrivateSpendKey());
  const privateSpendKey = toHex((((2n * key - taken) % order) + order) % order);
  return (await make({ privateSpendKey, language })).getSeed();
}

/** Keys are written with the lowest byte first. */
function toNumber(hex: string): bigint {
  return BigInt(`0x${Buffer.from(hex, 'hex').reverse().toString('hex')}`);
}

function toHex(number: bigint): string {
  return Buffer.from(number.toString(16).padStart(64, '0'), 'hex').reverse().toString('hex');
}

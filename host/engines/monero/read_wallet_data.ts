import type { MoneroWalletFull } from 'monero-ts';

/** The wallet as its files hold it. */
export async function readWalletData(
  wallet: MoneroWalletFull,
): Promise<{ keys: Uint8Array; cache: Uint8Array }> {
  const [keys, cache] = (await wallet.getData()).map(
    ({ buffer, byteOffset, byteLength }) => new Uint8Array(buffer, byteOffset, byteLength),
  );
  if (!keys || !cache) {
    throw new Error('The library gave no data.');
  }
  return { keys, cache };
}

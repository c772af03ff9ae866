import { Address } from '@scure/btc-signer';

export function canonical(text: string): string | null {
  const addresses = Address();
  try {
    return addresses.encode(addresses.decode(text.trim()));
  } catch {
    return null; // The way in which the decoder says that it is none.
  }
}

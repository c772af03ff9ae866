import { addressBodyStart } from '#/core/address/address_body_start';

const longest = 20;

/** "bitcoincash:qr6m7j5xyz…" → "qr6m7j5x…p8ekg2": without the chain's prefix, where it is too long to be read. */
export function shortenSwapAddress(address: string): string {
  const body = address.slice(addressBodyStart(address));
  return body.length <= longest ? address : `${body.slice(0, 8)}…${body.slice(-6)}`;
}

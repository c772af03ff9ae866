import { parseZcashAddress } from '../codecs/parse_zcash_address';

/** QR codes hold less when a text has capitals only; transparent addresses can't be written so. */
const capitals = /^(U1|ZS1|TEX1)[A-Z0-9]+$/;

export function canonical(text: string): string | null {
  const typed = text.trim();
  const address = capitals.test(typed) ? typed.toLowerCase() : typed;
  return parseZcashAddress(address) && address;
}

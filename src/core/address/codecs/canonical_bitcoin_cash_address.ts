import { type CashAddress, decodeCashAddress } from './decode_cash_address';

/** The versions that the main network knows, each with the length of its hash. */
const hashLengths: Readonly<Record<number, number>> = {
  // Public key hash, without and with tokens.
  0: 20,
  16: 20,
  // Script hash, without and with tokens.
  8: 20,
  24: 20,
  11: 32,
  27: 32,
};

/** The one way in which an address is stored: in small letters with its prefix. Null when it is none. */
export function canonicalBitcoinCashAddress(text: string): string | null {
  const typed = text.trim();
  const lower = typed.toLowerCase();
  if (typed !== lower && typed !== typed.toUpperCase()) {
    return null;
  }
  const address = lower.includes(':') ? lower : `bitcoincash:${lower}`;
  return isKnown(address) ? address : null;
}

function isKnown(address: string): boolean {
  let decoded: CashAddress;
  try {
    decoded = decodeCashAddress(address);
  } catch {
    return false;
  }
  return hashLengths[decoded.version] === decoded.hash.length;
}

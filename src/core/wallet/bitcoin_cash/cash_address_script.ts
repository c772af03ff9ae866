import { decodeCashAddress } from '../../address/codecs/decode_cash_address';

const opcodes = { dup: 0x76, equal: 0x87, equalVerify: 0x88, hash160: 0xa9, hash256: 0xaa, checkSig: 0xac };

/** What locks a coin to a canonical address. */
export function cashAddressScript(address: string): Uint8Array {
  const { version, hash } = decodeCashAddress(address);
  const { dup, equal, equalVerify, hash160, hash256, checkSig } = opcodes;
  const isOfScript = (version & 8) !== 0;
  if (isOfScript) {
    return Uint8Array.of(hash.length === 32 ? hash256 : hash160, hash.length, ...hash, equal);
  }
  return Uint8Array.of(dup, hash160, hash.length, ...hash, equalVerify, checkSig);
}

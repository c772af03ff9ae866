import { p2pkh } from '@scure/btc-signer';
import { RawInput, RawOutput, VarBytes } from '@scure/btc-signer/script.js';
import { sha256x2 } from '@scure/btc-signer/utils.js';

interface SpentCoin {
  readonly txid: Uint8Array;
  readonly index: number;
  readonly value: bigint;
  readonly publicKey: Uint8Array;
}

interface Output {
  readonly script: Uint8Array;
  readonly amount: bigint;
}

/** Gives what the signature of an input is of. The type says that it covers all inputs and outputs. */
export type WitnessDigest = (place: number, hashType: number) => Uint8Array;

const version = Uint8Array.of(2, 0, 0, 0);
const lockTime = new Uint8Array(4);
const none = new Uint8Array();

/**
 * As BIP143 says, for coins that each need one key. What all inputs have in common is hashed once: with the library's own
 * way, hundreds of coins take several times as long.
 */
export function witnessDigests(
  coins: readonly SpentCoin[],
  outputs: readonly Output[],
  sequence: number,
): WitnessDigest {
  const inputs = coins.map(({ index, txid }) => {
    const bytes = RawInput.encode({ txid, index, finalScriptSig: none, sequence });
    return { outpoint: bytes.slice(0, 36), sequence: bytes.slice(-4) };
  });
  const allOutpoints = sha256x2(...inputs.map(({ outpoint }) => outpoint));
  const allSequences = sha256x2(...inputs.map((input) => input.sequence));
  const allOutputs = sha256x2(...outputs.map((output) => RawOutput.encode(output)));
  return (place, hashType) => {
    const [coin, input] = [coins[place], inputs[place]];
    if (!coin || !input) {
      throw new RangeError(`no input ${place}`);
    }
    return sha256x2(
      version,
      allOutpoints,
      allSequences,
      input.outpoint,
      VarBytes.encode(p2pkh(coin.publicKey).script),
      RawOutput.encode({ amount: coin.value, script: none }).slice(0, 8),
      input.sequence,
      allOutputs,
      lockTime,
      Uint8Array.of(hashType, 0, 0, 0),
    );
  };
}

import { decodeTransactionBCH } from '@bitauth/libauth';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { outpoint, type ParsedTransaction } from '../utxo/parsed_transaction';

/** Reads one in hexadecimal, its tokens too. */
export function parseBitcoinCashTransaction(raw: string): ParsedTransaction {
  const transaction = decodeTransactionBCH(hexToBytes(raw));
  if (typeof transaction === 'string') {
    throw new RangeError(transaction);
  }
  const { inputs, outputs } = transaction;
  return {
    inputs: inputs
      .filter(({ outpointTransactionHash }) => outpointTransactionHash.some((byte) => byte !== 0))
      .map(({ outpointIndex, outpointTransactionHash }) =>
        outpoint(bytesToHex(outpointTransactionHash), outpointIndex),
      ),
    outputs: outputs.map(({ lockingBytecode, token, valueSatoshis }) => ({
      value: valueSatoshis,
      script: bytesToHex(lockingBytecode),
      hasTokens: token !== undefined,
    })),
  };
}

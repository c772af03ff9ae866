/*
 * Turns a raw transaction into the form the shared UTXO code works with: the outpoints it spends,
 * and its outputs with their values and scripts.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { RawTx } from '@scure/btc-signer';
import { outpoint, type ParsedTransaction } from '../utxo/parsed_transaction';

/** Reads one in hexadecimal, with or without its witness. */
export function parseBitcoinTransaction(raw: string): ParsedTransaction {
  const { inputs, outputs } = RawTx.decode(hexToBytes(raw));
  // A txid of zeros marks the input of a coinbase transaction, which spends no earlier output. It
  // is left out, so such a transaction has no inputs here.
  return {
    inputs: inputs
      .filter(({ txid }) => txid.some((byte: number) => byte !== 0))
      .map(({ index, txid }) => outpoint(bytesToHex(txid), index)),
    outputs: outputs.map(({ amount, script }) => ({
      value: amount,
      script: bytesToHex(script),
      hasTokens: false,
    })),
  };
}

import { type InputSize, sendSize } from '../utxo/send_size';

export const bitcoinCashInputSize: InputSize = { weight: 4 * 147, hasWitness: false };

/** In bytes. For swaps too, which keep the fee back. */
export function bitcoinCashSendSize(inputCount: number, outputScriptLengths: readonly number[]): number {
  return sendSize(bitcoinCashInputSize, inputCount, outputScriptLengths);
}

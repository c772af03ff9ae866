import { compactSize } from '../utxo/send_size';

/** What it costs to spend an output, in bytes: with its signature in the witness, and else. */
const spendingSizes = { witness: 67, plain: 148 };

/** Nodes refuse outputs that hold less than three times what it costs to make and spend them. */
export function bitcoinDustThreshold(script: Uint8Array): bigint {
  const { length } = script;
  const spending = isWitnessProgram(script) ? spendingSizes.witness : spendingSizes.plain;
  return BigInt(3 * (spending + compactSize(length) + length + 8));
}

/** As BIP141 says. */
function isWitnessProgram(script: Uint8Array): boolean {
  const [version = -1, pushed = -1] = script;
  const hasVersion = version === 0 || (version >= 81 && version <= 96);
  return hasVersion && pushed >= 2 && pushed <= 40 && pushed + 2 === script.length;
}

import { base58 } from '@scure/base';

/** The steps of a stake that people see: it opens, it stops earning, it comes back. */
export type SolanaStakeKind = 'stake' | 'unstake' | 'withdraw';

/** For `JsonRecord.nameOrNull`. */
export const solanaStakeKinds: Readonly<Record<SolanaStakeKind, true>> = {
  stake: true,
  unstake: true,
  withdraw: true,
};

/** By the number of the Stake program's instruction. The rest are no steps of their own. */
const kindsByInstruction: Readonly<Record<number, SolanaStakeKind>> = {
  2: 'stake',
  4: 'withdraw',
  5: 'unstake',
  14: 'unstake',
};

/** What an instruction of the Stake program does, by its data. */
export function solanaStakeKindOfBase58(data: string): SolanaStakeKind | null {
  let bytes: Uint8Array;
  try {
    bytes = base58.decode(data);
  } catch {
    return null;
  }
  if (bytes.length < 4) {
    return null;
  }
  const instruction = new DataView(bytes.buffer, bytes.byteOffset).getUint32(0, true);
  return kindsByInstruction[instruction] ?? null;
}

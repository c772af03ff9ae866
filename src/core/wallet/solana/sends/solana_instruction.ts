import {
  type AccountRole,
  type Address,
  getU8Encoder,
  getU32Encoder,
  getU64Encoder,
  type Instruction,
  type ReadonlyUint8Array,
} from '@solana/kit';

export const [u8, u32, u64] = [getU8Encoder(), getU32Encoder(), getU64Encoder()];

export type AccountUse = readonly [address: string, role: AccountRole];

export function solanaInstruction(
  program: string,
  accounts: readonly AccountUse[],
  data: ReadonlyUint8Array,
): Instruction {
  return {
    programAddress: program as Address,
    accounts: accounts.map(([address, role]) => ({ address: address as Address, role })),
    data,
  };
}

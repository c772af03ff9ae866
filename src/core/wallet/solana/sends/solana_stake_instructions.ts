import {
  AccountRole,
  type Address,
  addEncoderSizePrefix,
  getAddressEncoder,
  getI64Encoder,
  getTupleEncoder,
  getUtf8Encoder,
  type Instruction,
} from '@solana/kit';
import { solanaStakeSeed } from '../solana_derived_addresses';
import { stakeProgram, systemProgram } from '../solana_programs';
import { type AccountUse, solanaInstruction, u32, u64 } from './solana_instruction';
import type { SolanaStakeAction, SolanaStakeOpening } from './solana_stake_action';

const { READONLY, READONLY_SIGNER, WRITABLE, WRITABLE_SIGNER } = AccountRole;
const address = getAddressEncoder();
const seedText = addEncoderSizePrefix(getUtf8Encoder(), u64);

export const stakeAccountSize = 200;

const clock: AccountUse = ['SysvarC1ock11111111111111111111111111111111', READONLY];
const stakeHistory: AccountUse = ['SysvarStakeHistory1111111111111111111111111', READONLY];
const rent: AccountUse = ['SysvarRent111111111111111111111111111111111', READONLY];
const stakeConfig: AccountUse = ['StakeConfig11111111111111111111111111111111', READONLY];

/** The wallet stays the one who can stop the stake and take it back. */
export function solanaStakeInstructions(wallet: string, action: SolanaStakeAction): Instruction[] {
  const stake: AccountUse = [action.address, WRITABLE];
  const signer: AccountUse = [wallet, READONLY_SIGNER];
  switch (action.kind) {
    case 'stake':
      return [
        ...accountOpening(wallet, action),
        initializing(wallet, stake),
        solanaInstruction(
          stakeProgram,
          [stake, [action.vote, READONLY], clock, stakeHistory, stakeConfig, signer],
          u32.encode(2),
        ),
      ];
    case 'unstake':
      return [solanaInstruction(stakeProgram, [stake, clock, signer], u32.encode(5))];
    case 'withdraw':
      return [
        solanaInstruction(
          stakeProgram,
          [stake, [wallet, WRITABLE], clock, stakeHistory, signer],
          getTupleEncoder([u32, u64]).encode([4, action.lamports]),
        ),
      ];
  }
}

function accountOpening(wallet: string, opening: SolanaStakeOpening): Instruction[] {
  const { funded, lamports, number } = opening;
  const stake: AccountUse = [opening.address, WRITABLE];
  const payer: AccountUse = [wallet, WRITABLE_SIGNER];
  const base = wallet as Address;
  const seed = solanaStakeSeed(number);
  const owner = stakeProgram as Address;
  if (!funded) {
    const data = getTupleEncoder([u32, address, seedText, u64, u64, address]);
    return [
      solanaInstruction(
        systemProgram,
        [payer, stake],
        data.encode([3, base, seed, lamports, stakeAccountSize, owner]),
      ),
    ];
  }
  const allocation = getTupleEncoder([u32, address, seedText, u64, address]);
  return [
    solanaInstruction(systemProgram, [payer, stake], getTupleEncoder([u32, u64]).encode([2, lamports])),
    solanaInstruction(
      systemProgram,
      [stake, [wallet, READONLY_SIGNER]],
      allocation.encode([9, base, seed, stakeAccountSize, owner]),
    ),
  ];
}

/** Without a lock. */
function initializing(wallet: string, stake: AccountUse): Instruction {
  const self = wallet as Address;
  const data = getTupleEncoder([u32, address, address, getI64Encoder(), u64, address]);
  return solanaInstruction(
    stakeProgram,
    [stake, rent],
    data.encode([0, self, self, 0, 0, systemProgram as Address]),
  );
}

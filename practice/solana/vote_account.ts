/*
 * Builds the instruction that sets up a vote account which already exists. The validator's one key
 * is written three times, as node, voter and withdrawer, and the validator also signs.
 */
import {
  AccountRole,
  type AccountSignerMeta,
  type Address,
  getAddressEncoder,
  type Instruction,
  type TransactionSigner,
} from '@solana/kit';

export const voteProgram = 'Vote111111111111111111111111111111111111111' as Address;
export const voteAccountLength = 3762;

const initializeAccount = 0;
const commission = 5;

/** Makes an empty account of the vote program the one of a validator who runs, votes and earns with one key. */
export function initializeVoteAccount(address: Address, validator: TransactionSigner): Instruction {
  const key = getAddressEncoder().encode(validator.address) as Uint8Array;
  // The fill puts the number into each of the four bytes, which makes a correct 32-bit number only
  // because it is 0.
  const [head, tail] = [Buffer.alloc(4, initializeAccount), Buffer.of(commission)];
  const signer: AccountSignerMeta = {
    address: validator.address,
    role: AccountRole.READONLY_SIGNER,
    signer: validator,
  };
  // The data comes to 4 + 3 × 32 + 1 = 101 bytes. The program finds the accounts by position, so
  // their order matters.
  return {
    programAddress: voteProgram,
    data: Buffer.concat([head, key, key, key, tail]),
    accounts: [
      { address, role: AccountRole.WRITABLE },
      { address: 'SysvarRent111111111111111111111111111111111' as Address, role: AccountRole.READONLY },
      { address: 'SysvarC1ock11111111111111111111111111111111' as Address, role: AccountRole.READONLY },
      signer,
    ],
  };
}

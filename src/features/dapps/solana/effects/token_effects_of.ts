import { systemProgram } from '#/core/wallet/solana/solana_programs';
import { InstructionData } from './instruction_data';
import type { SolanaEffect } from './solana_effect';
import { whole } from './whole';

const batch = 255;
const batchHeader = 2;
/** Of the eight bytes that such instructions begin with. */
const [metadataHandover, groupHandover] = [215, 161];
/** Out of the mint, and out of accounts. */
const feeWithdrawals: readonly (number | null)[] = [2, 3];
/** Of confidential tokens. Nobody but their owner knows how many move. */
const hiddenTransfers: readonly (number | null)[] = [6, 7, 13];

/** Of an instruction for one of the token programs, which take several in one. */
export function tokenEffectsOf(accounts: readonly string[], bytes: Uint8Array): readonly SolanaEffect[] {
  return tokenPartsOf(accounts, bytes).flatMap((part) => {
    const effect = tokenEffectOf(part.accounts, new InstructionData(part.bytes));
    return effect ? [effect, ...effectsOfSigners(effect, part.accounts)] : [];
  });
}

/**
 * Several people can own something together. An account stands for them then, and those who sign come after it: for each of
 * them it is as if it were only his.
 */
function effectsOfSigners(effect: SolanaEffect, accounts: readonly string[]): readonly SolanaEffect[] {
  const signersAfter = (authority: string) =>
    [...new Set(accounts.slice(accounts.indexOf(authority) + 1))].filter((signer) => signer !== authority);
  switch (effect.kind) {
    case 'approve':
      return signersAfter(effect.owner).map((owner) => ({ ...effect, owner }));
    case 'close':
    case 'setAuthority':
    case 'takeExcess':
    case 'tokenTransfer':
      return signersAfter(effect.authority).map((authority) => ({ ...effect, authority }));
    default:
      return [];
  }
}

export interface TokenPart {
  readonly accounts: readonly string[];
  readonly bytes: Uint8Array;
}

/**
 * The instructions in a batch, or the only one. Each has the number of its accounts, the length of its data, and the data. A
 * batch has no batches in it.
 */
export function tokenPartsOf(accounts: readonly string[], bytes: Uint8Array): readonly TokenPart[] {
  if (bytes[0] !== batch) {
    return [{ accounts, bytes }];
  }
  const parts: TokenPart[] = [];
  let [account, offset] = [0, 1];
  while (offset + batchHeader <= bytes.length) {
    const [count = 0, length = 0] = bytes.subarray(offset, offset + batchHeader);
    const start = offset + batchHeader;
    parts.push({
      accounts: accounts.slice(account, account + count),
      bytes: bytes.subarray(start, start + length),
    });
    account += count;
    offset = start + length;
  }
  return parts;
}

function tokenEffectOf(accounts: readonly string[], data: InstructionData): SolanaEffect | null {
  const [first, second, third, fourth] = accounts;
  switch (data.byte(0)) {
    case 0:
    case 20:
      return whole({ kind: 'newToken', mint: first });
    case 3:
      return transferEffect(first, second, third, data.uint64(1));
    case 7:
    case 14:
      return transferEffect(first, second, third, data.uint64(1), first);
    case 8:
    case 15:
      return transferEffect(first, second, third, data.uint64(1), second);
    case 12:
      return transferEffect(first, third, fourth, data.uint64(1), second);
    case 26:
      return data.byte(1) === 1
        ? transferEffect(first, third, fourth, data.uint64(2), second)
        : feeWithdrawals.includes(data.byte(1))
          ? whole({ kind: 'takeFees', mint: first, destination: second, authority: third })
          : null;
    case 27:
      return hiddenTransfers.includes(data.byte(1)) ? { kind: 'unreadable' } : null;
    case 4: {
      const amount = data.uint64(1);
      const approval = whole({ kind: 'approve', source: first, delegate: second, owner: third, amount });
      return approval && { ...approval, mint: null, decimals: null };
    }
    case 6:
      return authorityEffect(first, second, data);
    case metadataHandover:
    case groupHandover:
      return namesEffect(first, second, data.address(8));
    case 9:
      return whole({ kind: 'close', account: first, destination: second, authority: third });
    case 29:
      return whole({ kind: 'makeRoom', account: first, owner: fourth, payer: second });
    case 38:
      return whole({ kind: 'takeExcess', account: first, destination: second, authority: third });
    case 45:
      return unwrapEffect(first, second, third, data.byte(1) === 1 ? data.uint64(2) : null);
    case 13:
      return whole({
        kind: 'approve',
        source: first,
        mint: second,
        delegate: third,
        owner: fourth,
        amount: data.uint64(1),
        decimals: data.byte(9),
      });
    default:
      return null;
  }
}

function transferEffect(
  source: string | undefined,
  destination: string | undefined,
  authority: string | undefined,
  amount: bigint | null,
  mint?: string,
): SolanaEffect | null {
  const moved = whole({ kind: 'tokenTransfer', source, destination, authority, amount });
  return moved && mint !== undefined ? { ...moved, mint } : moved;
}

/** Wrapped SOL becomes SOL. Without an amount it is all that is there by then, whatever a trial has shown. */
export function unwrapEffect(
  source: string | null | undefined,
  destination: string | null | undefined,
  authority: string | null | undefined,
  amount: bigint | null,
): SolanaEffect | null {
  return amount === null
    ? whole({ kind: 'takeExcess', account: source, destination, authority })
    : whole({ kind: 'tokenTransfer', source, destination, authority, amount });
}

function authorityEffect(
  account: string | undefined,
  authority: string | undefined,
  data: InstructionData,
): SolanaEffect | null {
  const hasNew = data.byte(2);
  const change = whole({ kind: 'setAuthority', account, authority });
  if (!change || (hasNew !== 0 && hasNew !== 1)) {
    return null;
  }
  return hasNew === 0
    ? { ...change, newAuthority: null }
    : whole({ ...change, newAuthority: data.address(3) });
}

/** Of the right to change how tokens are called and which ones belong together. */
export function namesEffect(
  account: string | null | undefined,
  authority: string | null | undefined,
  newAuthority: string | null,
): SolanaEffect | null {
  const change = whole({ kind: 'setAuthority', account, authority });
  // Its address has only zeros, which stand for nobody.
  return change && { ...change, newAuthority: newAuthority === systemProgram ? null : newAuthority };
}

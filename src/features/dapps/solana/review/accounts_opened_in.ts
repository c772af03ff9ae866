import { isSolanaTokenProgram, systemProgram } from '#/core/wallet/solana/solana_programs';
import type { SolanaDappTransaction } from '../decode_solana_dapp_transaction';
import { InstructionData } from '../effects/instruction_data';

const [openByAccount, openByData, openByDataLater, keepOwner] = [1, 16, 18, 22];
const openings: readonly (number | null)[] = [openByAccount, openByData, openByDataLater, keepOwner];

/**
 * The token accounts that a page's own instructions open for the wallet, each with its mint. What a program opens can be
 * somebody else's by the time that it counts, and SOL can have left an account that was used before.
 */
export function accountsOpenedIn(
  { accountKeys, wire }: SolanaDappTransaction,
  wallet: string,
): ReadonlyMap<string, string> {
  const opened = new Map<string, string>();
  const used = new Set<string>();
  for (const { accountIndexes, data: bytes, programIndex } of wire.message.instructions) {
    const accounts = Array.from(accountIndexes, (index) => accountKeys[index] ?? '');
    const program = accountKeys[programIndex] ?? '';
    const data = new InstructionData(bytes);
    const [account = '', mint = ''] = accounts;
    if (isSolanaTokenProgram(program) && ownerIn(accounts, data) === wallet && !used.has(account)) {
      opened.set(account, mint);
    }
    for (const taken of accountsUsedBy(program, accounts, data)) {
      used.add(taken);
    }
  }
  return opened;
}

/** Whose account an instruction of a token program opens; null for other instructions. */
function ownerIn(accounts: readonly string[], data: InstructionData): string | null {
  switch (data.byte(0)) {
    case openByAccount:
      return accounts[2] ?? null;
    case openByData:
    case openByDataLater:
      return data.address(1);
    default:
      return null;
  }
}

/** Those that an instruction may take SOL from. None are those that only get some, or are made ready. */
function accountsUsedBy(
  program: string,
  accounts: readonly string[],
  data: InstructionData,
): readonly string[] {
  if (isSolanaTokenProgram(program)) {
    return openings.includes(data.byte(0)) ? [] : accounts;
  }
  if (program !== systemProgram) {
    return accounts;
  }
  switch (data.uint32(0)) {
    case 0:
    case 2:
    case 3:
    case 11:
      return accounts.slice(0, 1);
    case 1:
    case 8:
    case 9:
    case 10:
      return [];
    case 13:
      return accounts.slice(1);
    default:
      return accounts;
  }
}

import type { InstructionData } from './instruction_data';
import type { SolanaEffect } from './solana_effect';
import { whole } from './whole';

/** Older instructions name it among their accounts. Whether it is there decides what the others are. */
export const clockAccount = 'SysvarC1ock11111111111111111111111111111111';

/**
 * Of an instruction for the Stake program. It takes the signature of any account that an instruction names, so there is
 * one effect for each: the wallet's could stand behind others that do nothing.
 */
export function stakeEffectsOf(accounts: readonly string[], data: InstructionData): readonly SolanaEffect[] {
  const [first, second, third, fourth] = accounts;
  const signers = accounts.slice(1);
  const effects = () => {
    switch (data.uint32(0)) {
      case 0: {
        const isLocked = (data.uint64(68) ?? 0n) > 0n || (data.uint64(76) ?? 0n) > 0n;
        return opened(first, data.address(36), isLocked ? data.address(84) : null);
      }
      case 9:
        return opened(first, fourth, null);
      case 1:
      case 8:
        return handedOver(signers, data.address(4));
      case 4:
        return [withdrawalEffect(accounts, data)];
      case 6:
      case 12:
        return signers.map((custodian) => whole({ kind: 'stakeLockup', custodian }));
      case 10:
        return handedOver(signers, second === clockAccount ? fourth : third);
      case 11:
        return handedOver(signers, third === clockAccount ? fourth : third);
      default:
        return [];
    }
  };
  return effects().filter((effect) => effect !== null);
}

/** The Vote program has the same instruction. */
export function withdrawalEffect(accounts: readonly string[], data: InstructionData): SolanaEffect | null {
  const [, destination, ...signers] = accounts;
  return whole({ kind: 'stakeWithdraw', lamports: data.uint64(4), signers, destination });
}

function opened(
  account: string | undefined,
  withdrawer: string | null | undefined,
  custodian: string | null,
): readonly SolanaEffect[] {
  const stake = whole({ kind: 'openStake', account, withdrawer });
  return stake ? [{ ...stake, custodian }] : [];
}

function handedOver(authorities: readonly string[], newAuthority: string | null | undefined) {
  return authorities.map((authority) => whole({ kind: 'stakeAuthorize', authority, newAuthority }));
}

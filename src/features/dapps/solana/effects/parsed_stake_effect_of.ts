import type { JsonObject } from '#/core/utils/json_object';
import { integerOrNull } from '#/core/wallet/solana/rpc/solana_answers';
import type { SolanaEffect } from './solana_effect';
import { clockAccount } from './stake_effects_of';
import { textOrNull } from './text_or_null';
import { whole } from './whole';

/**
 * Of an instruction for the Stake program that the node has put into words. Nodes name accounts by their places in old
 * instructions, also in newer ones, which leave out the clock; and they don't name all that may have signed.
 */
export function parsedStakeEffectOf(type: string, info: JsonObject): SolanaEffect | null {
  const [stake, authority, newAuthority, newAuthorized] = [
    info.stakeAccount,
    info.authority,
    info.newAuthority,
    info.newAuthorized,
  ].map(textOrNull);
  const clock = textOrNull(info.clockSysvar) ?? clockAccount;
  const isOld = clock === clockAccount;
  if (!stake) {
    return null;
  }
  switch (type) {
    case 'authorize':
      return byAnyone(newAuthority);
    case 'authorizeChecked':
      return byAnyone(isOld ? newAuthority : authority);
    case 'authorizeWithSeed':
      return byAnyone(newAuthorized);
    case 'authorizeCheckedWithSeed':
      return byAnyone(isOld ? newAuthorized : clock);
    case 'withdraw':
      return whole({
        kind: 'stakeWithdraw',
        lamports: integerOrNull(info.lamports) ?? 0n,
        signers: [clock, info.stakeHistorySysvar, info.withdrawAuthority, info.custodian]
          .map(textOrNull)
          .filter((signer) => signer !== null),
        destination: textOrNull(info.destination),
      });
    case 'setLockup':
    case 'setLockupChecked':
      return textOrNull(info.custodian) ? { kind: 'stakeLockup', custodian: null } : null;
    default:
      return null;
  }
}

function byAnyone(newAuthority: string | null | undefined): SolanaEffect | null {
  return newAuthority ? { kind: 'stakeAuthorize', authority: null, newAuthority } : null;
}

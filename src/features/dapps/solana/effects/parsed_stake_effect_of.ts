import type { JsonObject } from '#/core/utils/json_object';
import type { SolanaEffect } from './solana_effect';
import { clockAccount } from './stake_effects_of';
import { textOrNull } from './text_or_null';
import { whole } from './whole';

/**
 * Of an instruction for the Stake program that the node has put into words. Nodes name accounts by their places in old
 * instructions, also in newer ones, which leave out the clock; and they don't name all that may have signed.
 */
export function parsedStakeEffectOf(type: string, info: JsonObject): SolanaEffect | null {
  const [stake, base, authority, newAuthority, newAuthorized] = [
    info.stakeAccount,
    info.authorityBase,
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
      return byAnyone(authority, newAuthority);
    case 'authorizeChecked':
      return byAnyone(authority, isOld ? newAuthority : authority);
    case 'authorizeWithSeed':
      return whole({ kind: 'stakeAuthorize', authority: base, newAuthority: newAuthorized });
    case 'authorizeCheckedWithSeed':
      return whole({ kind: 'stakeAuthorize', authority: base, newAuthority: isOld ? newAuthorized : clock });
    case 'withdraw':
      return whole({
        kind: 'stakeWithdraw',
        withdrawAuthority: isOld ? textOrNull(info.withdrawAuthority) : clock,
        destination: textOrNull(info.destination),
      });
    case 'setLockup':
    case 'setLockupChecked':
      return textOrNull(info.custodian) ? { kind: 'stakeLockup', custodian: null } : null;
    default:
      return null;
  }
}

function byAnyone(
  authority: string | null | undefined,
  newAuthority: string | null | undefined,
): SolanaEffect | null {
  return authority && newAuthority ? { kind: 'stakeAuthorize', authority: null, newAuthority } : null;
}

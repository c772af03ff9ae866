import type { ProfileVault } from '#/core/profile/profile_vault';
import { tryDuressStep } from './try_duress_step';

/** For slots that the index gave free before: a PIN that stays in one opens nothing. Never fails. */
export async function freeSlots(vault: ProfileVault, slots: readonly number[]): Promise<void> {
  for (const slot of slots) {
    await tryDuressStep('a PIN slot was not cleared', () => vault.freeSlot(slot));
  }
}

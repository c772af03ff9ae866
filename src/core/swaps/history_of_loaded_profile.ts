import type { ActiveProfile } from '../profile/active_profile';
import type { ProfilePreferences } from '../profile/profile_preferences';
import { SwapHistoryStore } from './swap_history_store';

/** For whoever writes after a wait: it stays with the profile that is loaded now, whichever is by then. */
export function historyOfLoadedProfile(
  preferences: ProfilePreferences,
  { id }: Pick<ActiveProfile, 'id'>,
): SwapHistoryStore {
  return new SwapHistoryStore(preferences.view(id));
}

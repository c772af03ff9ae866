import type { ActiveProfile } from '../profile/active_profile';
import type { WalletSessionManager } from './wallet_session_manager';

export interface LoadedProfile {
  readonly session: Pick<WalletSessionManager, 'lockGeneration'>;
  readonly profile: Pick<ActiveProfile, 'changing' | 'id'>;
}

/**
 * For long work that every PIN has to wait for: the answer is true until the app locks or another profile loads. Then the
 * work ends at the next place where it can.
 */
export function untilLockOrChange({ profile, session }: LoadedProfile): () => boolean {
  const { lockGeneration } = session;
  const { id } = profile;
  return () => session.lockGeneration === lockGeneration && !profile.changing && profile.id === id;
}

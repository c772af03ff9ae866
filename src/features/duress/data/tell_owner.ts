import type { ActiveProfile } from '#/core/profile/active_profile';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';

interface OwnerParts {
  readonly profile: Pick<ActiveProfile, 'id'>;
  readonly session: Pick<WalletSessionManager, 'addListener' | 'unlockedWith'>;
  readonly show: (message: string) => void;
}

/**
 * For what the owner of the profile that is loaded now has to know, as soon as he is there. Nobody else may learn of the
 * duress mode: neither who looks at the lock screen nor who has entered another PIN.
 */
export function tellOwner({ profile, session, show }: OwnerParts): (message: string) => void {
  const { id } = profile;
  return (message) => {
    const tellIfThere = () => {
      if (profile.id === id && session.unlockedWith === 'pin') {
        stop();
        show(message);
      }
    };
    const stop = session.addListener(tellIfThere);
    tellIfThere();
  };
}

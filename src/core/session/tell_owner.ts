import type { ActiveProfile } from '../profile/active_profile';
import type { WalletSessionManager } from './wallet_session_manager';

interface OwnerParts<News> {
  readonly profile: Pick<ActiveProfile, 'id'>;
  readonly session: Pick<WalletSessionManager, 'addListener' | 'unlockedWith'>;
  readonly show: (news: News) => void;
}

/**
 * For what the owner of the profile that is loaded now has to know, as soon as he is there. Nobody else may learn of it:
 * neither who looks at the lock screen nor who has entered another PIN.
 */
export function tellOwner<News>({ profile, session, show }: OwnerParts<News>): (news: News) => void {
  const { id } = profile;
  return (news) => {
    const tellIfThere = () => {
      if (profile.id === id && session.unlockedWith === 'pin') {
        stop();
        show(news);
      }
    };
    const stop = session.addListener(tellIfThere);
    tellIfThere();
  };
}

import { ActiveSessionScope } from '#/features/shell/presentation/active_session_scope';
import { OpeningHome } from './opening_home';
import { WalletHome } from './wallet_home';

export { initHomeDependencies as register } from '../../injection_container';

/** The app's main screen: the open wallet, or the one that is being opened. */
export default function WalletHomePage() {
  return (
    <ActiveSessionScope
      builder={(walletId) => <WalletHome walletId={walletId} />}
      pendingBuilder={(pendingSwitch) => <OpeningHome pendingSwitch={pendingSwitch} />}
    />
  );
}

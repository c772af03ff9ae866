import { ActiveSessionScope } from '#/features/shell/presentation/active_session_scope';
import { OpeningHome } from './opening_home';
import { useHiddenAmounts } from './use_hidden_amounts';
import { WalletHome } from './wallet_home';

export { initHomeDependencies as register } from '../../injection_container';

/** The app's main screen: the open wallet, or the one that is being opened. */
export default function WalletHomePage() {
  const amounts = useHiddenAmounts();
  return (
    <ActiveSessionScope
      builder={(walletId) => <WalletHome walletId={walletId} {...amounts} />}
      pendingBuilder={(pendingSwitch) => (
        <OpeningHome pendingSwitch={pendingSwitch} hidden={amounts.hidden} />
      )}
    />
  );
}

/*
 * Keeps what the wallet's screen and the opening screen have in common: the hidden-amounts setting
 * and the held tap. Both live here, above ActiveSessionScope, so they outlast the change from one
 * screen to the other.
 */
import { useState } from 'react';
import { ActiveSessionScope } from '#/design_system/views/active_session_scope';
import type { HeldTap } from './held_tap';
import { OpeningHome } from './opening_home';
import { useHiddenAmounts } from './use_hidden_amounts';
import { WalletHome } from './wallet_home';

export { initHomeDependencies as register } from '../../injection_container';

/** The app's main screen: the open wallet, or the one that is being opened. */
export default function WalletHomePage() {
  const amounts = useHiddenAmounts();
  // Both screens can read and set it, so a tap held in OpeningHome is still there once WalletHome
  // takes its place.
  const [heldTap, holdTap] = useState<HeldTap | null>(null);
  return (
    <ActiveSessionScope
      builder={(walletId) => (
        <WalletHome walletId={walletId} heldTap={heldTap} holdTap={holdTap} {...amounts} />
      )}
      pendingBuilder={(pendingSwitch) => (
        <OpeningHome pendingSwitch={pendingSwitch} heldTap={heldTap} holdTap={holdTap} {...amounts} />
      )}
    />
  );
}

/*
 * Shows the settings while a wallet is open and an empty page under the same title while none is.
 * The page itself stays mounted through both, so it can hold what must survive a closing wallet:
 * the way into the duress mode, and the listener that leaves for the networks once a deleted
 * wallet has closed.
 */
import { useEffect, useRef } from 'react';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { ZareriScaffold } from '#/design_system/surfaces/zareri_scaffold';
import { ActiveSessionScope } from '#/design_system/views/active_session_scope';
import { SettingsMessages } from '#/l10n/settings_messages';
import type { Cancel } from '#/toolkit/cancel';
import { sl } from '#/toolkit/locator';
import type { Router } from '#/toolkit/navigation/router';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import type { SettingsBloc } from './settings_bloc';
import { SettingsLoadRequested } from './settings_event';
import { WalletSettings } from './wallet_settings';

export { initSettingsDependencies as register } from '../injection_container';

/** The settings of the open wallet and the app. What goes on while that wallet closes belongs here. */
export default function SettingsPage() {
  const router = useRouter();
  const route = useRoute();
  const onBack = route.canPop ? () => route.close() : undefined;
  // A ref, because `openDuress` waits while the wallet closes and opens again; afterwards `reload`
  // must reach the bloc that is current then, not the one from before.
  const settings = useRef<SettingsBloc | null>(null);
  useEffect(() => leaveWithDeletedWallet(router), [router]);

  const reload = () => settings.current?.add(new SettingsLoadRequested());
  /** Setting it up closes the wallet for a while, so that the settings are others afterwards. */
  const openDuress = async () => {
    // A second tap, or one handled late, must not push another page over the one already open.
    if (!route.isTop) {
      return;
    }
    if (!settings.current?.state.duressHasDecoys) {
      const isSetUp = await router.push<boolean>('/settings/security/duress/setup');
      reload();
      // Null or undefined means that the setup was left unfinished, so there is no duress page to
      // go on to.
      if (isSetUp !== true) {
        return;
      }
    }
    await router.push('/settings/security/duress');
    reload();
  };
  return (
    <ActiveSessionScope
      builder={() => (
        <WalletSettings
          onBegin={(bloc) => {
            settings.current = bloc;
            reload();
          }}
          reload={reload}
          openDuress={openDuress}
          onBack={onBack}
        />
      )}
      noWalletBuilder={() => (
        <ZareriScaffold title={SettingsMessages.settings} onBack={onBack}>
          {null}
        </ZareriScaffold>
      )}
    />
  );
}

function leaveWithDeletedWallet(router: Router): Cancel {
  const session = sl.get(walletSessionManagerToken);
  const stop = session.addListener(() => {
    if (session.walletId === null && session.deletingWalletId !== null) {
      // Stops before navigating, so that later changes of the session cannot navigate a second
      // time.
      stop();
      router.go('/network');
    }
  });
  return stop;
}

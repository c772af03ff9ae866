import { chainCapabilities } from '#/config/chain_capabilities';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { openAliasClaim } from '#/features/aliases/presentation/open_alias_claim';
import { sl } from '#/toolkit/locator';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useListenable } from '#/toolkit/use_listenable';
import { SettingsView } from './settings_view';

export { initAliasDependencies as register } from '#/features/aliases/injection_container';

/** What there is to settle so far. */
export default function SettingsPage() {
  const router = useRouter();
  const route = useRoute();
  const coin = useListenable(sl.get(walletSessionManagerToken), ({ wallet }) => wallet?.coin ?? null);
  const hasAliases = coin !== null && chainCapabilities[coin.name].aliases;
  return (
    <SettingsView
      onBack={route.canPop ? () => route.close() : undefined}
      onRecoveryPhrase={() => void router.push('/settings/view-seed')}
      onAddressBook={() => void router.push('/contacts')}
      onAliases={hasAliases ? () => void openAliasClaim(router) : undefined}
    />
  );
}

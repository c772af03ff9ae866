/*
 * Ties the shared notes settings to one wallet session. The outer component follows the session's
 * generation and uses it as the key of the inner one, which obtains a bloc and starts its load.
 */
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { sl } from '#/toolkit/locator';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useBloc } from '#/toolkit/use_bloc';
import { useListenable } from '#/toolkit/use_listenable';
import { sharedNotesSettingsBlocToken } from './shared_notes_settings_bloc';
import { SharedNotesLoadRequested } from './shared_notes_settings_event';
import { SharedNotesSettingsView } from './shared_notes_settings_view';

export { initSharedNotesDependencies as register } from '../injection_container';

/** Whether others see the notes of the open wallet. With another wallet, or none, it begins anew. */
export default function SharedNotesSettingsPage() {
  // A new key makes React drop the inner component with its state and mount another, so a name or
  // a half-finished PIN check isn't carried over to the next session.
  const generation = useListenable(sl.get(walletSessionManagerToken), (session) => session.generation);
  return <SharedNotesOfSession key={generation} />;
}

function SharedNotesOfSession() {
  const route = useRoute();
  const bloc = useBloc(
    () => sl.get(sharedNotesSettingsBlocToken),
    (bloc) => bloc.add(new SharedNotesLoadRequested()),
  );
  // Without a page to go back to, onBack is undefined and not a function that does nothing.
  return <SharedNotesSettingsView bloc={bloc} onBack={route.canPop ? () => route.close() : undefined} />;
}

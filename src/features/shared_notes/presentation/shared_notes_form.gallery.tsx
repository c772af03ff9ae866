/*
 * Shows the shared notes form in the gallery, once for each listed state, without a bloc or a
 * wallet behind it. Every state is a copy of one ready state with a few fields changed, and each
 * sample then keeps its own.
 */
import { useState } from 'react';
import { Sample, Samples } from '#/design_system/gallery/samples';
import { SharedNotesForm } from './shared_notes_form';
import { SharedNotesSettingsState } from './shared_notes_settings_state';

const ready = SharedNotesSettingsState.initial.copyWith({ status: 'ready' });
const states: readonly (readonly [string, SharedNotesSettingsState])[] = [
  ['Off', ready],
  ['On', ready.copyWith({ enabled: true, author: 'W'.repeat(24) })],
  ['Being switched on', ready.copyWith({ status: 'working', author: 'Anna' })],
  ['Without a name', ready.copyWith({ error: 'nameRequired' })],
  ['While the wallet syncs', ready.copyWith({ author: 'Anna', error: 'walletBusy' })],
];

export default function SharedNotes() {
  return (
    <Samples>
      {states.map(([title, state]) => (
        <Sample key={title} title={title}>
          <Form state={state} />
        </Sample>
      ))}
    </Samples>
  );
}

/**
 * The given state is just the start; toggling and typing replace the local copy. Typing ' Anna '
 * stores 'Anna' and clears the error, and the toggle flips with no PIN asked.
 */
function Form({ state: initial }: { state: SharedNotesSettingsState }) {
  const [state, setState] = useState(initial);
  return (
    <div style={{ height: 560, margin: '0 -20px' }}>
      <SharedNotesForm
        state={state}
        onToggled={(enabled) => setState(state.copyWith({ enabled }))}
        onAuthorChanged={(text) => setState(state.copyWith({ author: text.trim(), error: null }))}
        onBack={() => {}}
      />
    </div>
  );
}

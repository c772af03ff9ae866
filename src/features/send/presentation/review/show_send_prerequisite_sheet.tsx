import { useEffect, useState } from 'react';
import { SendMessages } from '#/l10n/send_messages';
import type { StateHolder } from '#/toolkit/bloc';
import type { Router } from '#/toolkit/navigation/router';
import { useCloseWith } from '#/toolkit/navigation/use_close_with';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { useRoute } from '#/toolkit/navigation/use_route';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { SendPrerequisiteAccepted, SendPrerequisiteDeclined } from '../send_event';
import type { SendScreenProps } from '../send_screen_props';
import type { SendState } from '../send_state';
import { SendPrerequisiteView } from './send_prerequisite_view';

type Send = StateHolder<SendState> & Pick<SendScreenProps, 'add'>;

/** Asks for the download of what a transfer lacks, and follows it. Closes itself when the prompt is taken back. */
export async function showSendPrerequisiteSheet(router: Router, send: Send): Promise<void> {
  await showSheet(router, () => <PrerequisiteSheet send={send} />, {
    label: SendMessages.prerequisiteTitle,
    dismissible: false,
    draggable: false,
  });
}

function PrerequisiteSheet({ send }: { send: Send }) {
  const route = useRoute();
  const state = useBlocState(send, (state) => state);
  const { prerequisitePrompt } = state;
  useCloseWith(send);
  const closeUnlessWanted = (state: SendState) => {
    if (!state.prerequisitePrompt) {
      route.close();
    }
  };
  // Of every state: the next prompt, which may follow at once, opens a sheet of its own.
  useBlocListener(send, closeUnlessWanted);
  // The prompt may be gone before the sheet is there.
  useEffect(() => closeUnlessWanted(send.state));
  const decline = () => send.add(new SendPrerequisiteDeclined());
  usePopScope(false, decline);

  // While the sheet closes it shows what it showed last.
  const [shown, setShown] = useState(state);
  if (prerequisitePrompt && state !== shown) {
    setShown(state);
  }
  const { fulfillingPrerequisite, prerequisite } = shown;
  return (
    prerequisite && (
      <SendPrerequisiteView
        prerequisite={prerequisite}
        isFulfilling={fulfillingPrerequisite}
        onAccept={() => send.add(new SendPrerequisiteAccepted())}
        onDecline={decline}
      />
    )
  );
}

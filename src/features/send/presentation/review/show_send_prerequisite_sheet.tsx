import { useEffect } from 'react';
import { ZareriCtaButton } from '#/design_system/controls/zareri_cta_button';
import { SendMessages } from '#/l10n/send_messages';
import type { Route } from '#/toolkit/navigation/route';
import type { Router } from '#/toolkit/navigation/router';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { showSheet } from '#/toolkit/overlays/show_sheet';
import { useBlocState } from '#/toolkit/use_bloc_state';
import type { SendBloc } from '../send_bloc';
import { SendPrerequisiteAccepted, SendPrerequisiteDeclined } from '../send_event';
import styles from '../send_view.module.css';

/** Asks for the download of what a transfer lacks, and follows it. Closes itself when the prompt is taken back. */
export async function showSendPrerequisiteSheet(router: Router, send: SendBloc): Promise<void> {
  await showSheet(router, (route) => <PrerequisiteSheet route={route} send={send} />, {
    label: SendMessages.prerequisiteTitle,
    dismissible: false,
    draggable: false,
  });
}

function PrerequisiteSheet({ route, send }: { route: Route<unknown>; send: SendBloc }) {
  const isFulfilling = useBlocState(send, ({ fulfillingPrerequisite }) => fulfillingPrerequisite);
  const decline = () => send.add(new SendPrerequisiteDeclined());
  useEffect(() => {
    const close = () => route.close();
    return send.stream.listen(({ prerequisitePrompt }) => prerequisitePrompt || close(), close);
  }, [route, send]);
  usePopScope(false, decline);
  return (
    <div className={styles.plain}>
      <h2>{SendMessages.prerequisiteTitle}</h2>
      <ZareriCtaButton
        label={isFulfilling ? SendMessages.downloading : SendMessages.downloadAndSend}
        busy={isFulfilling}
        onPressed={isFulfilling ? undefined : () => send.add(new SendPrerequisiteAccepted())}
        viewKey="send_prerequisite_download"
      />
      {!isFulfilling && (
        <button type="button" className="text-button" data-key="send_prerequisite_not_now" onClick={decline}>
          {SendMessages.notNow}
        </button>
      )}
    </div>
  );
}

import { useInsertionEffect, useMemo } from 'react';
import { soundServiceToken } from '#/core/feedback/sound_service';
import { pendingSendTargetToken } from '#/core/session/pending_send_target';
import { NoWalletSelectedView } from '#/design_system/views/no_wallet_selected_view';
import type { ScanResult } from '#/features/scanner/domain/scan_result';
import { ScanAddressPage } from '#/features/scanner/presentation/scan_address_page';
import { ActiveSessionScope } from '#/features/shell/presentation/active_session_scope';
import { sl } from '#/toolkit/locator';
import { slideUpStyle } from '#/toolkit/navigation/page_style';
import { usePopScope } from '#/toolkit/navigation/use_pop_scope';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { sendFormSheets } from './form/send_form_sheets';
import { showSendPrerequisiteSheet } from './review/show_send_prerequisite_sheet';
import { sendBlocToken } from './send_bloc';
import { SendEditRequested, type SendEvent, SendStarted } from './send_event';
import { SendView } from './send_view';

export { initSendDependencies as register } from '../injection_container';

/** Pays from the open wallet. */
export default function SendPage() {
  useForgottenTarget();
  return (
    <ActiveSessionScope
      builder={(walletId) => <Send walletId={walletId} />}
      noWalletBuilder={() => <NoWalletSelectedView />}
    />
  );
}

function Send({ walletId }: { walletId: string }) {
  const router = useRouter();
  const route = useRoute();
  const send = useBloc(
    () => sl.get(sendBlocToken, walletId),
    (send) => send.add(new SendStarted()),
  );
  const state = useBlocState(send, (state) => state);
  const { status } = state;
  const actions = useMemo(
    () => ({
      add: (event: SendEvent) => send.add(event),
      scan: () => router.pushPage<ScanResult>('scanAddress', scanPage, slideUpStyle),
      sheets: sendFormSheets(router, send),
    }),
    [router, send],
  );

  useBlocListener(send, (now, before) => {
    if (now.prerequisitePrompt && !before.prerequisitePrompt) {
      void showSendPrerequisiteSheet(router, send);
    }
    if (now.status === 'success' && before.status !== 'success') {
      void sl.get(soundServiceToken).playSent();
    }
  });
  // A system back leads from the review to the form. Nothing leads away from a payment that is on its way.
  usePopScope(status !== 'review' && status !== 'submitting', () => send.add(new SendEditRequested()));

  return <SendView state={state} {...actions} onLeave={route.canPop ? () => route.close() : undefined} />;
}

/** What was scanned for a payment that nobody went on with must not turn up in the next one. */
function useForgottenTarget(): void {
  // The other kinds of effect also end while the page is hidden by another, which may choose whom to pay.
  useInsertionEffect(() => () => void sl.get(pendingSendTargetToken).take(), []);
}

const scanPage = () => <ScanAddressPage allowWalletConnect={false} privatePayHint={false} />;

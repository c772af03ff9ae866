/*
 * Turns changes around the home into things that happen once. A listener compares each state of
 * the bloc with the one before it, and effects watch the route, the app's lifecycle and the
 * network. `BackupAsk` is told of the moments at which a question for a backup may be due, and
 * waits while a payment is being announced.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { soundServiceToken } from '#/core/feedback/sound_service';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { deviceToken } from '#/platform/device';
import { equals } from '#/toolkit/equality';
import { sl } from '#/toolkit/locator';
import { useRouter } from '#/toolkit/navigation/use_router';
import { quietMoment } from '#/toolkit/overlays/quiet_moment';
import { useSnackBar } from '#/toolkit/overlays/use_snack_bar';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useListenable } from '#/toolkit/use_listenable';
import type { WalletHomeBloc } from '../wallet_home_bloc';
import { WalletHomePoolNoticeShown, WalletHomeResumed } from '../wallet_home_event';
import { BackupAsk } from './backup_ask';
import { poolNoticeText } from './pool_notice_text';

interface HomeConditions {
  /** The user has hidden the amounts. */
  readonly hidden: boolean;
  readonly isOffline: boolean;
}

/** All that happens once, by itself: sounds, sheets and messages, and a fresh look after an absence. */
export function useHomeReactions(home: WalletHomeBloc, { hidden, isOffline }: HomeConditions): void {
  const router = useRouter();
  const say = useSnackBar();
  const backup = useBloc(() => {
    // `canShow` is handed on as a function and not as its result, so it can still be asked after
    // the import.
    const ask = async (canShow: () => boolean) => {
      const { maybeShowBackupPrompt } = await import('./home_sheets');
      await maybeShowBackupPrompt(router, canShow);
    };
    return new BackupAsk(home, ask);
  });

  // Somebody may hide them while a payment waits to be shown.
  const hidesAmounts = useEffectEvent(() => hidden);
  const announce = async (transfer: WalletTransfer) => {
    // Not awaited and ahead of the wait for a quiet moment: the sound comes at once, even if the
    // sheet has to wait until the user stops typing.
    void sl.get(soundServiceToken).playReceived();
    const { showIncomingPaymentSheet } = await import('./home_sheets');
    await quietMoment();
    // The import and the quiet moment can outlast the session, and a sheet needs a home that still
    // lives.
    if (home.isClosed) {
      return;
    }
    await showIncomingPaymentSheet(router, { home, transfer, hideAmounts: hidesAmounts() });
  };
  useBlocListener(home, (state, previous) => {
    const { coin, holdsFunds, newIncoming, poolNotice, shieldPlan } = state;
    // A payment stays in the state while other parts of it change. Compared by value with the
    // previous state, it is announced when it comes and not again at each later change.
    if (newIncoming && !equals(newIncoming, previous.newIncoming)) {
      // Takes the promise of the whole announcement, which settles with the sheet, so that the
      // question doesn't cover the payment.
      void backup.after(announce(newIncoming));
    }
    if (holdsFunds && !previous.holdsFunds) {
      backup.schedule();
    }
    if (shieldPlan && !equals(shieldPlan, previous.shieldPlan)) {
      void import('./home_sheets').then(({ showShieldConfirmSheet }) =>
        showShieldConfirmSheet(router, home, shieldPlan),
      );
    }
    if (poolNotice && !equals(poolNotice, previous.poolNotice)) {
      say(poolNoticeText(poolNotice, coin));
      home.add(new WalletHomePoolNoticeShown());
    }
  });

  // Much money comes while the receive page is open, over which nobody is asked.
  const isInFront = useListenable(router.location, ({ value }) => value?.path === '/');
  useEffect(() => {
    // Also true at the mount if the home is in front then, so a wallet that already holds funds
    // gets its chance without any change of state.
    if (isInFront) {
      backup.schedule();
    }
  }, [isInFront, backup]);

  useEffect(
    () =>
      sl.get(deviceToken).lifecycle.observe((lifecycle) => {
        if (lifecycle === 'resumed') {
          home.add(new WalletHomeResumed());
          backup.schedule();
        }
      }),
    [home, backup],
  );

  // Begins with the present value, so that a mount while online isn't taken for a return. From
  // offline to online one event is added; from one network to another `isOffline` stays false and
  // the effect doesn't run.
  const wasOffline = useRef(isOffline);
  useEffect(() => {
    if (wasOffline.current && !isOffline) {
      home.add(new WalletHomeResumed());
    }
    wasOffline.current = isOffline;
  }, [home, isOffline]);
}

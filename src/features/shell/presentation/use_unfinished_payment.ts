import { useEffect } from 'react';
import { UnfinishedPaymentStore } from '#/core/payments/unfinished_payment_store';
import { preferencesToken } from '#/core/profile/profile_preferences';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { ShellMessages } from '#/l10n/shell_messages';
import type { Cancel } from '#/toolkit/cancel';
import { sl } from '#/toolkit/locator';
import { useRouter } from '#/toolkit/navigation/use_router';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';

/** Long enough to be read by somebody who looks for their money first. */
const shownMs = 12_000;

/** Tells, once the wallet is open again, where to see what became of a payment that was cut short. */
export function useUnfinishedPayment(session: WalletSessionManager): void {
  const router = useRouter();
  useEffect(() => {
    let seenGeneration: number | null = null;
    let told: { readonly walletId: string; readonly hide: Cancel } | null = null;
    const look = () => {
      const { generation, pendingSwitch, walletId } = session;
      // It stays while the same wallet opens anew.
      if (told?.walletId !== (pendingSwitch.value?.walletId ?? walletId)) {
        told?.hide();
      }
      if (walletId === null || generation === seenGeneration) {
        return;
      }
      seenGeneration = generation;
      if (new UnfinishedPaymentStore(sl.get(preferencesToken)).take(walletId)) {
        const action = {
          label: ShellMessages.showActivity,
          onPressed: () => void (session.walletId === walletId && router.push('/history')),
        };
        const options = { action, durationMs: shownMs };
        told = { walletId, hide: sl.get(snackBarsToken).show(ShellMessages.paymentCutShort, options) };
      }
    };
    look();
    return session.addListener(look);
  }, [router, session]);
}

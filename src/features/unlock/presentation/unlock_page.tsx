/*
 * Connects the unlock bloc with the view, the router and the stored wallet data. It requests the
 * biometric options at the start, turns input into events and goes to '/' once the state becomes
 * 'unlocked'. Independently of the bloc, an effect checks whether unlocking is of any use here and
 * otherwise leaves for onboarding. The active record supplies name, coin and theme, and the page
 * also works without one.
 */
import { useEffect, useState } from 'react';
import { recoveryOpenApproved } from '#/core/lifecycle/open/recovery_open_approved';
import { activeWalletStoreToken } from '#/core/registry/active_wallet_store';
import { activeZanoRestorePending } from '#/core/registry/active_zano_restore_pending';
import type { WalletRecord } from '#/core/registry/wallet_record';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { secureStorageToken } from '#/core/storage/secure_storage';
import { storageLossesToken } from '#/core/storage/storage_losses';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { AppTheme } from '#/design_system/theme/app_theme';
import { StorageMessages } from '#/l10n/storage_messages';
import { sl } from '#/toolkit/locator';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { useListenable } from '#/toolkit/use_listenable';
import { unlockBlocToken } from './unlock_bloc';
import {
  UnlockOptionsRequested,
  UnlockWithBiometricsRequested,
  UnlockWithPinRequested,
} from './unlock_event';
import { UnlockView } from './unlock_view';
import { useWarmEngine } from './use_warm_engine';

/** The way into the app once there is a wallet, and where it returns when it locks. */
export function UnlockPage() {
  const router = useRouter();
  const record = useActiveRecord();
  const bloc = useBloc(
    () => sl.get(unlockBlocToken),
    (bloc) => bloc.add(new UnlockOptionsRequested()),
  );
  const state = useBlocState(bloc, (state) => state);
  const coin = record?.coin ?? null;
  // Turns null when an attempt begins, which tells the warm-up that it is no longer wanted. After
  // a refusal the coin is back, and so is the wish.
  useWarmEngine(state.status === 'prompt' ? coin : null);
  useBlocListener(bloc, ({ status }, previous) => {
    // Only the change into 'unlocked' navigates. Biometric options that arrive later emit another
    // unlocked state, which must not do so again.
    if (status === 'unlocked' && previous.status !== 'unlocked') {
      router.go('/');
    }
  });
  useEffect(() => {
    // The check below waits for storage, and the page may be gone by then. The flag keeps a late
    // answer from navigating.
    let isShown = true;
    const leaveWhenUseless = async () => {
      // `take` is called only if a restore is pending; otherwise the approval isn't touched.
      const mustRecover = activeZanoRestorePending() && !recoveryOpenApproved.take();
      // A needed recovery skips the search for a PIN and the report that may come with it.
      // `isShown` stands last so that it is read after the await.
      if ((mustRecover || (await hasNoPin())) && isShown) {
        router.go('/onboarding');
      }
    };
    void leaveWhenUseless();
    return () => {
      isShown = false;
    };
  }, [router]);
  return (
    <AppTheme coin={coin}>
      <UnlockView
        state={state}
        walletName={record?.displayName ?? null}
        coin={coin}
        onPin={(pin) => bloc.add(new UnlockWithPinRequested({ pin }))}
        onBiometric={() => bloc.add(new UnlockWithBiometricsRequested())}
        onSwitchWallet={() => void router.push('/onboarding?from=unlock')}
      />
    </AppTheme>
  );
}

/**
 * Without a PIN nothing can be unlocked: the app locked while the last wallet was being deleted or the first one
 * failed, or the PIN is missing together with the passwords.
 */
async function hasNoPin(): Promise<boolean> {
  // Changes to the session that are still under way could add or remove the PIN, so they have to
  // finish before it is looked for.
  await sl.get(walletSessionManagerToken).changesSettled();
  try {
    const hasPin = await sl.get(secureStorageToken).hasPin('primary');
    // If there may be wallets, a missing PIN is a loss and not a fresh start, so it is reported
    // before the page is left.
    if (!hasPin && sl.get(walletRegistryToken).mayHaveWallets) {
      sl.get(storageLossesToken).report(StorageMessages.passwordsLost);
    }
    return !hasPin;
  } catch (error) {
    AppLogger.w(`Unlock: could not look for a PIN (${errorType(error)}).`);
    // A failed read doesn't prove that the PIN is missing, so the user stays here and can still
    // try.
    return false;
  }
}

/** The wallet that the right PIN opens. A PIN may lead to another profile and then to another wallet. */
function useActiveRecord(): WalletRecord | null {
  const activeWallet = sl.get(activeWalletStoreToken);
  // Used for its timing: the initializer runs during the first render, ahead of the read below,
  // and not on later renders. An effect would come after a render with the old id.
  useState(() => activeWallet.reconcile());
  return useListenable(activeWallet, ({ activeWalletId }) =>
    activeWalletId === null ? null : sl.get(walletRegistryToken).byId(activeWalletId),
  );
}

import { useEffect, useState } from 'react';
import { activeWalletStoreToken } from '#/core/registry/active_wallet_store';
import { activeZanoRestorePending } from '#/core/registry/active_zano_restore_pending';
import type { WalletRecord } from '#/core/registry/wallet_record';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { AppTheme } from '#/design_system/theme/app_theme';
import { sl } from '#/toolkit/locator';
import { useRouter } from '#/toolkit/navigation/use_router';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { useListenable } from '#/toolkit/use_listenable';
import { recoveryOpenApproved } from '../domain/recovery_open_approved';
import { unlockBlocToken } from './unlock_bloc';
import {
  UnlockOptionsRequested,
  UnlockWithBiometricsRequested,
  UnlockWithPinRequested,
} from './unlock_event';
import { UnlockView } from './unlock_view';

/** The way into the app once there is a wallet, and where it returns when it locks. */
export function UnlockPage() {
  const router = useRouter();
  const record = useActiveRecord();
  const bloc = useBloc(
    () => sl.get(unlockBlocToken),
    (bloc) => bloc.add(new UnlockOptionsRequested()),
  );
  const state = useBlocState(bloc, (state) => state);
  useBlocListener(bloc, ({ status }, previous) => {
    if (status === 'unlocked' && previous.status !== 'unlocked') {
      router.go('/');
    }
  });
  useEffect(() => {
    if (activeZanoRestorePending() && !recoveryOpenApproved.take()) {
      router.go('/onboarding');
    }
  }, [router]);
  return (
    <AppTheme coin={record?.coin ?? null}>
      <UnlockView
        state={state}
        walletName={record?.displayName ?? null}
        coin={record?.coin ?? null}
        onPin={(pin) => bloc.add(new UnlockWithPinRequested({ pin }))}
        onBiometric={() => bloc.add(new UnlockWithBiometricsRequested())}
        onSwitchWallet={() => void router.push('/onboarding?from=unlock')}
      />
    </AppTheme>
  );
}

/** The wallet that the right PIN opens. A PIN may lead to another profile and then to another wallet. */
function useActiveRecord(): WalletRecord | null {
  const activeWallet = sl.get(activeWalletStoreToken);
  useState(() => activeWallet.reconcile());
  return useListenable(activeWallet, ({ activeWalletId }) =>
    activeWalletId === null ? null : sl.get(walletRegistryToken).byId(activeWalletId),
  );
}

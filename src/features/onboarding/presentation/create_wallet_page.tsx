/*
 * Ties the bloc that creates a wallet to the route and the view. The coin comes from the location;
 * states go down to the view, and its callbacks come back as events. A listener turns changes of
 * status into exits or, after the first wallet, into offers: the biometric one first, then the
 * cloud backup, whose step takes its place once there is one.
 */
import { AppRoutes } from '#/core/navigation/app_routes';
import { AppTheme } from '#/design_system/theme/app_theme';
import { sl } from '#/toolkit/locator';
import type { RouteMatch } from '#/toolkit/navigation/route_definition';
import { useBloc } from '#/toolkit/use_bloc';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { BiometricOffer } from './biometric_offer';
import { createWalletBlocToken } from './create_wallet_bloc';
import { CreateWalletPinEntered, CreateWalletPinSubmitted, CreateWalletStarted } from './create_wallet_event';
import { CreateWalletView } from './create_wallet_view';
import { useAddWalletExits } from './use_add_wallet_exits';
import { useCloudBackupOffer } from './use_cloud_backup_offer';

export { initOnboardingDependencies as register } from '../injection_container';

export default function CreateWalletPage({ location }: Pick<RouteMatch, 'location'>) {
  const coin = AppRoutes.coinOf(location);
  // The second function starts the bloc, so the question for the app's PIN is asked without any
  // tap.
  const bloc = useBloc(
    () => sl.get(createWalletBlocToken, coin),
    (bloc) => bloc.add(new CreateWalletStarted()),
  );
  const state = useBlocState(bloc, (state) => state);
  const { onBack, onDone, onLocked } = useAddWalletExits(coin);
  const backupOffer = useCloudBackupOffer(onDone);
  useBlocListener(bloc, ({ status, skipBiometric }, previous) => {
    // A state can change while its status stays, as with a second refused PIN; leaving or
    // preparing must happen once per change.
    if (status === previous.status) {
      return;
    }
    if (status === 'locked') {
      onLocked();
    } else if (status === 'created' && skipBiometric) {
      onDone();
    } else if (status === 'created') {
      // Called while the biometric offer is on show, ahead of `show`, which follows when the user
      // is through with that offer.
      backupOffer.prepare();
    }
  });
  return (
    <AppTheme coin={coin}>
      <CreateWalletView
        state={state}
        inPlace={AppRoutes.isInPlace(location)}
        offer={backupOffer.step ?? <BiometricOffer onDone={() => void backupOffer.show()} />}
        onPinChosen={(pin) => bloc.add(new CreateWalletPinEntered({ pin }))}
        onPinConfirmed={(pin, confirmation) => bloc.add(new CreateWalletPinSubmitted({ pin, confirmation }))}
        onRetry={() => bloc.add(new CreateWalletStarted())}
        onBack={onBack}
      />
    </AppTheme>
  );
}

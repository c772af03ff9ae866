/*
 * Joins the route's coin, the bloc and the ways out for the view. The coin picks the bloc, the
 * theme and the exits. RestoreWalletStarted is sent when the bloc is set up, so that the answer
 * about the app's PIN can arrive while the form is being filled.
 */
import { AppRoutes } from '#/core/navigation/app_routes';
import { AppTheme } from '#/design_system/theme/app_theme';
import { sl } from '#/toolkit/locator';
import type { RouteMatch } from '#/toolkit/navigation/route_definition';
import { useBloc } from '#/toolkit/use_bloc';
import { restoreWalletBlocToken } from './restore_wallet_bloc';
import { RestoreWalletStarted } from './restore_wallet_event';
import { RestoreWalletView } from './restore_wallet_view';
import { useAddWalletExits } from './use_add_wallet_exits';

export { initOnboardingDependencies as register } from '../injection_container';

export default function RestoreWalletPage({ location }: Pick<RouteMatch, 'location'>) {
  const coin = AppRoutes.coinOf(location);
  const bloc = useBloc(
    () => sl.get(restoreWalletBlocToken, coin),
    (bloc) => bloc.add(new RestoreWalletStarted()),
  );
  const exits = useAddWalletExits(coin);
  return (
    <AppTheme coin={coin}>
      <RestoreWalletView bloc={bloc} {...exits} />
    </AppTheme>
  );
}

import type { CoinType } from '#/core/coins/coin_type';
import { sl } from '#/toolkit/locator';
import { useBloc } from '#/toolkit/use_bloc';
import { restoreWalletBlocToken } from './restore_wallet_bloc';
import { RestoreWalletStarted } from './restore_wallet_event';
import { RestoreWalletView } from './restore_wallet_view';
import { useAddWalletExits } from './use_add_wallet_exits';

export function RestoreWalletPage({ coin }: { coin: CoinType }) {
  const bloc = useBloc(
    () => sl.get(restoreWalletBlocToken, coin),
    (bloc) => bloc.add(new RestoreWalletStarted()),
  );
  return <RestoreWalletView bloc={bloc} {...useAddWalletExits(coin)} />;
}

import { CoinType } from '#/core/coins/coin_type';
import { EmptyWalletsScaffold } from './empty_wallets_scaffold';

export default function NoWallets() {
  return (
    <EmptyWalletsScaffold
      coin={CoinType.bitcoinCash}
      onBack={() => {}}
      onRestore={() => {}}
      onCreate={() => {}}
    />
  );
}

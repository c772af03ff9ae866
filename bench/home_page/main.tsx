/*
 * Draws the home of a wallet with 200 tokens on sample data and lets a bench change its funds from
 * outside. `refreshHome` pays some tokens and asks the home to read the wallet again, and the new
 * state then reaches `HomeView` through `Home`. The wallet has its prices, transfers and first
 * balances before the home is opened. The actions of the view are idle ones, so the refreshes are
 * what moves the data.
 */
import { createRoot } from 'react-dom/client';
import '#/app.css';
import { Asset } from '#/core/assets/asset';
import { CoinType } from '#/core/coins/coin_type';
import { SyncedSyncStatus } from '#/core/wallet/sync_status';
import { startTheme } from '#/design_system/theme/start_theme';
import { initSampleAssets, sampleTransfers } from '#/features/history/testing/sample_activity';
import { HomeView } from '#/features/home/presentation/page/home_view';
import { idleHomeActions } from '#/features/home/presentation/page/idle_home_actions';
import { WalletHomeLoadRequested, WalletHomeRefreshed } from '#/features/home/presentation/wallet_home_event';
import { newHome } from '#/features/home/testing/new_home';
import { RootView } from '#/toolkit/navigation/root_view';
import { Router } from '#/toolkit/navigation/router';
import { RouterContext } from '#/toolkit/navigation/use_router';
import { useBlocState } from '#/toolkit/use_bloc_state';

declare global {
  interface Window {
    /** The wallet's funds change, and its home is read anew. */
    refreshHome?: () => void;
  }
}

/** The home of a wallet with 200 tokens. */
const coin = CoinType.ethereum;
const tokens = Array.from(
  { length: 200 },
  (_, index) =>
    new Asset({
      id: `ethereum:${index}`,
      ticker: `T${index}`,
      name: `Token ${index}`,
      decimals: 6,
      chain: coin.name,
    }),
);
const { open, prices, wallet } = newHome(coin);
// Prices rise with the index: token 0 is worth 0, token 7 is worth 1 and token 14 is worth 2.
prices.usd = new Map(tokens.map(({ id }, index) => [id, index / 7]));
wallet.transfers = [...sampleTransfers(coin)];
let refreshes = 0;
/** Every tenth token has a little more each time, and keeps its place in the list. */
const pay = () => {
  refreshes += 1;
  for (const [index, asset] of tokens.entries()) {
    // At refresh 12 the tokens 2, 12, 22 and so on have 12,000 units more, and those of refresh 11
    // are back at their base. Neighbours lie 10,000,000 units apart, so the order holds for fewer
    // than 10,000 refreshes.
    const more = index % 10 === refreshes % 10 ? refreshes * 1000 : 0;
    wallet.setBalance(BigInt(1e9 + index * 1e7 + more), asset);
  }
};
pay();
wallet.emit(SyncedSyncStatus.instance);
const home = open();
home.add(new WalletHomeLoadRequested());
window.refreshHome = () => {
  pay();
  // Emptied in place before each refresh, so that entries can't pile up over hundreds of refreshes
  // and count as memory that the home leaves.
  wallet.calls.length = 0;
  home.add(new WalletHomeRefreshed({ syncFirst: false }));
};

function Home() {
  // The whole state is selected, so no change of it is kept from the view.
  const state = useBlocState(home, (state) => state);
  return (
    <HomeView
      home={state}
      walletName="Savings"
      aliasHandle=""
      offersAlias={false}
      isRestoring={false}
      isFirstFrame={false}
      hidden={false}
      lastSyncedAt={null}
      offline={null}
      connection={null}
      actions={idleHomeActions}
    />
  );
}

initSampleAssets();
startTheme();
const router = new Router({
  routes: [{ path: '/', name: 'home', build: () => <Home /> }],
  buildError: () => null,
});
// The route is chosen before the first render, so that the root view has a page to show from the
// start.
router.go('/');
const container = document.getElementById('app');
if (container) {
  createRoot(container).render(
    <RouterContext value={router}>
      <RootView />
    </RouterContext>,
  );
}

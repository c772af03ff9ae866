/*
 * Draws the figures of a wallet that is still opening, wholly from its props: it keeps no state
 * and asks no service. The header is told not to be interactive and shows the opening message in
 * place of a sync status. Since the header still requires a full set of actions, one shared set of
 * empty functions fills it.
 */
import { FeatureFlags } from '#/config/feature_flags';
import { WalletMessages } from '#/l10n/wallet_messages';
import { RecentActivitySection } from '../activity/recent_activity_section';
import { AssetCardList } from '../assets/asset_card_list';
import { HomeHeader, type HomeHeaderActions } from '../header/home_header';
import type { WalletHomeState } from '../wallet_home_state';
import { HomeLayout } from './home_layout';
import { homeTotal } from './home_total';
import styles from './home_view.module.css';

interface OpeningHomeViewProps {
  readonly home: WalletHomeState;
  readonly walletName: string | null;
  /** The user has hidden the amounts. */
  readonly hidden: boolean;
}

const nothing = () => {};
/**
 * One object serves all renders, since none of the actions depends on the props.
 */
const actions: HomeHeaderActions = {
  toggleHidden: nothing,
  send: nothing,
  receive: nothing,
  // A getter, so the flag is read when the header asks for the action and not when the module
  // loads. With the flag off the action is undefined, as it is in `useHomeActions`, so both homes
  // agree on whether there is a swap.
  get swap() {
    return FeatureFlags.enableSwap ? nothing : undefined;
  },
  scan: nothing,
  openSettings: nothing,
  openSyncDetails: nothing,
  openLockedBalance: nothing,
};

/** The last known figures of a wallet that still opens. There is nothing to tap yet. */
export function OpeningHomeView({ home, walletName, hidden }: OpeningHomeViewProps) {
  return (
    <HomeLayout
      header={
        <HomeHeader
          coin={home.coin}
          interactive={false}
          offline={false}
          hidden={hidden}
          total={homeTotal(home)}
          lockedBalance={home.lockedBalance}
          sync={{
            walletName,
            aliasHandle: null,
            status: home.syncStatus,
            connection: null,
            displayProgress: null,
            eta: null,
            overrideLabel: WalletMessages.opening,
          }}
          actions={actions}
        />
      }
    >
      <div className={styles.holdings}>
        <AssetCardList balances={home.whitelistedAssets} prices={home.usdPrices} hidden={hidden} />
      </div>
      <RecentActivitySection
        transfers={home.recentTransfers}
        unavailable={false}
        sought={home.recentTransfersSought}
        offline={false}
        hidden={hidden}
      />
    </HomeLayout>
  );
}

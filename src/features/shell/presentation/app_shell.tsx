import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { coinAccent } from '#/design_system/theme/coin_accent';
import { sl } from '#/toolkit/locator';
import type { ShellFrame } from '#/toolkit/navigation/route_definition';
import { useListenable } from '#/toolkit/use_listenable';
import { homeMenuVisibilityToken } from '../domain/home_menu_visibility';
import { ShellAccess } from '../domain/shell_access';
import styles from './app_shell.module.css';
import { FloatingTab } from './floating_tab';
import { FloatingTabBar } from './floating_tab_bar';
import { useFailedSwitches } from './use_failed_switches';
import { useRescue } from './use_rescue';
import { useUnfinishedPayment } from './use_unfinished_payment';

const { home, network, browser } = FloatingTab;

/** The frame of the app's main places: one of them fills the screen, and the tab bar floats over it. */
export function AppShell({ currentIndex, select, view }: ShellFrame) {
  const session = sl.get(walletSessionManagerToken);
  const openCoin = useListenable(session, ({ wallet }) => wallet?.coin ?? null);
  const nextCoin = useListenable(session.pendingSwitch, ({ value }) => value?.coin ?? null);
  const access = new ShellAccess(openCoin, nextCoin);
  useRescue(session, access, { currentIndex, select });
  useFailedSwitches(session);
  useUnfinishedPayment(session);

  const isVisible = useListenable(sl.get(homeMenuVisibilityToken), ({ value }) => !value);
  // Around it colours blend into each other. A wallet's home has its own from the first frame on.
  return (
    <div className={styles.shell} style={coinAccent(nextCoin ?? openCoin)}>
      {view}
      <FloatingTabBar
        currentIndex={currentIndex}
        onTap={select}
        tabs={access.showsBrowser ? [home, network, browser] : [home, network]}
        visible={isVisible}
        enabledBranches={access.enabledBranches}
      />
    </div>
  );
}

/*
 * Draws the frame around every page and ties the app's services to the router for as long as it is
 * mounted. Effects subscribe to locks, profile changes, the device's lifecycle, storage losses and
 * links, and take the subscriptions off again through the functions they return. The session
 * supplies the coin that colors the theme. The services must be registered in the locator before
 * the first render, which already asks for them.
 */
import { useEffect } from 'react';
import { hapticsControllerToken } from './core/feedback/haptics_controller';
import { activeProfileToken } from './core/profile/active_profile';
import { activeZanoRestorePending } from './core/registry/active_zano_restore_pending';
import { walletSessionManagerToken } from './core/session/wallet_session_manager';
import { AppTheme } from './design_system/theme/app_theme';
import { StrandedKeyboardGuard } from './design_system/views/stranded_keyboard_guard';
import { TapHaptics } from './design_system/views/tap_haptics';
import { appLockControllerToken } from './features/unlock/domain/app_lock_controller';
import { DeletingWalletOverlay } from './features/unlock/presentation/deleting_wallet_overlay';
import { followDappLinks } from './follow_dapp_links';
import { followLifecycle } from './follow_lifecycle';
import { followStorageLosses } from './follow_storage_losses';
import { sl } from './toolkit/locator';
import { RootView } from './toolkit/navigation/root_view';
import type { Router } from './toolkit/navigation/router';
import { RouterContext } from './toolkit/navigation/use_router';
import { SnackBarHost } from './toolkit/overlays/snack_bar_host';
import { snackBarsToken } from './toolkit/overlays/snack_bars';
import { BroadcastStream } from './toolkit/stream';
import { useListenable } from './toolkit/use_listenable';

/** No device hands the app any yet. */
const appLinks = new BroadcastStream<string>();

/** The root view; it lives as long as the page. */
export function VuvuDidodiDur({ router }: { router: Router }) {
  useEffect(
    () =>
      sl.get(appLockControllerToken).onLocked.listen(() => {
        // Messages go first, or one about the open wallet would still be seen over the lock. The
        // restore is looked up at each lock, not once at mounting, because it may begin or end in
        // between.
        sl.get(snackBarsToken).clear();
        router.go(activeZanoRestorePending() ? '/onboarding' : '/unlock');
      }),
    [router],
  );
  // What was said of one profile's wallets is nothing for whoever sees another one.
  useEffect(() => sl.get(activeProfileToken).addListener(() => sl.get(snackBarsToken).clear()), []);
  // Passed as the effect itself: it runs once after mounting, and what it returns is the clean-up.
  useEffect(followLifecycle, []);
  useEffect(() => followStorageLosses(router), [router]);
  useEffect(() => followDappLinks(router, appLinks), [router]);
  const session = sl.get(walletSessionManagerToken);
  // While wallets are switched, the coming coin wins over the open one, so the theme changes
  // before the new wallet is there. With neither, the theme gets null.
  const nextCoin = useListenable(session.pendingSwitch, ({ value }) => value?.coin);
  const openCoin = useListenable(session, ({ wallet }) => wallet?.coin);
  return (
    <RouterContext value={router}>
      <AppTheme coin={nextCoin ?? openCoin ?? null}>
        <StrandedKeyboardGuard>
          <TapHaptics haptics={sl.get(hapticsControllerToken)}>
            <RootView>
              <SnackBarHost snackBars={sl.get(snackBarsToken)} />
            </RootView>
            <DeletingWalletOverlay session={session} />
          </TapHaptics>
        </StrandedKeyboardGuard>
      </AppTheme>
    </RouterContext>
  );
}

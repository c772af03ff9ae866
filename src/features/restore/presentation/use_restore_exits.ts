/*
 * Ties the restore pages to the router and the wallet services through a set of exits. The
 * services are looked up when an exit is called, not during rendering.
 */
import { recoveryOpenApproved } from '#/core/lifecycle/open/recovery_open_approved';
import { switchActiveWalletToken } from '#/core/lifecycle/switch/switch_active_wallet';
import { activeWalletStoreToken } from '#/core/registry/active_wallet_store';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { mayCloseWallet } from '#/design_system/alerts/may_close_wallet';
import { sl } from '#/toolkit/locator';
import { useRoute } from '#/toolkit/navigation/use_route';
import { useRouter } from '#/toolkit/navigation/use_router';
import type { RestoreExits } from './restore_exits';

/** Where the pages that restore a backup lead to. */
export function useRestoreExits(): RestoreExits {
  const router = useRouter();
  const route = useRoute();
  const isThere = () => router.routes.includes(route);
  // When the app has locked in the meantime, this page is gone and the lock screen stays.
  const goTo = (location: string) => {
    if (isThere()) {
      router.go(location);
    }
  };
  return {
    mayCloseWallet: () => mayCloseWallet(router),
    openWallet: (walletId) => sl.get(switchActiveWalletToken).call(walletId),
    // Anything but 'pin' counts as needing an unlock first.
    needsUnlock: () => sl.get(walletSessionManagerToken).unlockedWith !== 'pin',
    unlockWallet: async (walletId) => {
      const activeWallet = sl.get(activeWalletStoreToken);
      // The wallet is made the active one before the way leads to '/unlock', and the write is
      // skipped if it already is.
      if (activeWallet.activeWalletId !== walletId) {
        await activeWallet.write(walletId);
      }
      // Asked after the write, during which the route may have gone; the approval is then not set
      // either.
      if (isThere() && sl.get(walletRegistryToken).byId(walletId)?.needsRecovery) {
        recoveryOpenApproved.set();
      }
      goTo('/unlock');
    },
    finish: () => goTo('/'),
    leave: () => {
      // Onboarding is the fallback when there is no page to go back to.
      if (route.canPop) {
        route.close();
      } else {
        goTo('/onboarding');
      }
    },
  };
}

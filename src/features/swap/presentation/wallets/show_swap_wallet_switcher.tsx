import type { CoinType } from '#/core/coins/coin_type';
import { walletSwitchControllerToken } from '#/core/lifecycle/switch/wallet_switch_controller';
import { walletRegistryToken } from '#/core/registry/wallet_registry';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { needsScanInterrupt } from '#/core/wallet/needs_scan_interrupt';
import { showAppConfirm } from '#/design_system/alerts/show_app_confirm';
import { showOpenRecoveryConfirm } from '#/design_system/alerts/show_open_recovery_confirm';
import { showStopRecoveryConfirm } from '#/design_system/alerts/show_stop_recovery_confirm';
import { ProgressCircle } from '#/design_system/views/progress_circle';
import { refusedWhileSwitching } from '#/features/wallets/presentation/refused_while_switching';
import { SwapFormMessages } from '#/l10n/swap_form_messages';
import type { StateHolder } from '#/toolkit/bloc';
import { sl } from '#/toolkit/locator';
import type { Route } from '#/toolkit/navigation/route';
import type { Router } from '#/toolkit/navigation/router';
import { showBlockingBarrier } from '#/toolkit/overlays/show_blocking_barrier';
import { snackBarsToken } from '#/toolkit/overlays/snack_bars';
import { showSwapSheet } from '../parts/show_swap_sheet';
import { PayingWalletPicker } from './paying_wallet_picker';
import { visibleWallets } from './visible_wallets';

interface SwitcherOptions {
  readonly coin: CoinType;
  readonly title: string;
  /** Somebody pays from outside, who could also be one of the user's wallets. */
  readonly isExternal?: boolean;
}

/** Opens another wallet for the swap, which begins anew there. */
export async function showSwapWalletSwitcher<State>(
  router: Router,
  holder: StateHolder<State>,
  { coin, title, isExternal = false }: SwitcherOptions,
): Promise<void> {
  const session = sl.get(walletSessionManagerToken);
  const { generation, walletId: openId } = session;
  const picked = await showSwapSheet(router, { title, holder }, (route: Route<string>) => (
    <PayingWalletPicker
      wallets={visibleWallets(coin)}
      externalOption={isExternal}
      activeWalletId={isExternal ? null : openId}
      emptyText={SwapFormMessages.noWalletsForCoin(coin.displayName)}
      onPick={(walletId) => route.close(walletId ?? undefined)}
    />
  ));
  if (picked === null || picked === openId || refusedWhileSwitching(session)) {
    return;
  }
  // The app may have locked, or another wallet be open, when the user has answered.
  if ((await agrees(router, picked)) && session.generation === generation) {
    await switchTo(router, picked);
  }
}

/** What is asked before any wallet is left or opened is asked here, too. */
async function agrees(router: Router, walletId: string): Promise<boolean> {
  const { wallet } = sl.get(walletSessionManagerToken);
  const record = sl.get(walletRegistryToken).byId(walletId);
  return (
    (await showAppConfirm(router, {
      title: SwapFormMessages.switchWallet,
      message: SwapFormMessages.switchResetsSwap,
      cancelLabel: SwapFormMessages.cancel,
      confirmLabel: SwapFormMessages.switch,
      confirmKey: 'swap_switch_wallet_confirm',
    })) &&
    (!needsScanInterrupt(wallet) || (await showStopRecoveryConfirm(router))) &&
    (!record?.needsRecovery || (await showOpenRecoveryConfirm(router)))
  );
}

/** Most wallets take the place of the open one at once, and the shell tells when one doesn't open after all. */
async function switchTo(router: Router, walletId: string): Promise<void> {
  const start = sl.get(walletSwitchControllerToken).start(walletId);
  if (start.kind === 'busy') {
    refusedWhileSwitching(sl.get(walletSessionManagerToken));
  }
  if (start.kind !== 'blocking') {
    return;
  }
  const end = showBlockingBarrier(router, SwapFormMessages.switching, <ProgressCircle size={28} />);
  try {
    const result = await start.result;
    if (!result.ok) {
      sl.get(snackBarsToken).replace(result.failure.words || SwapFormMessages.switchFailed);
    }
  } finally {
    end();
  }
}

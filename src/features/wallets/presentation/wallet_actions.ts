/*
 * Stands between the rows and buttons of the list and what they set off. Opening is passed on to
 * `handleWalletTap`, deleting ends in an event for the bloc, and restoring and creating end in a
 * new route. The last three stop at once if `refusedWhileSwitching` says so, and may ask the user
 * before they go on.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { AppRoutes } from '#/core/navigation/app_routes';
import type { WalletRecord } from '#/core/registry/wallet_record';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { needsScanInterrupt } from '#/core/wallet/needs_scan_interrupt';
import { showStopRecoveryConfirm } from '#/design_system/alerts/show_stop_recovery_confirm';
import type { Router } from '#/toolkit/navigation/router';
import { confirmWalletDeletion } from './confirm_wallet_deletion';
import { handleWalletTap } from './handle_wallet_tap';
import { refusedWhileSwitching } from './refused_while_switching';
import type { WalletsBloc } from './wallets_bloc';
import { WalletDeleteRequested } from './wallets_event';

interface WalletActionsParts {
  readonly coin: CoinType;
  /** Nobody has entered a PIN since the app locked. */
  readonly isLocked: boolean;
  readonly list: WalletsBloc;
  readonly session: WalletSessionManager;
  readonly router: Router;
}

/** What the user can do in the list of a coin's wallets, after whatever has to be asked first. */
export class WalletActions {
  readonly #parts: WalletActionsParts;

  constructor(parts: WalletActionsParts) {
    this.#parts = parts;
  }

  /**
   * An arrow function in a field, as are the other actions, so that it can be handed over as a
   * callback without losing `this`.
   */
  readonly open = (record: WalletRecord): void => {
    const { isLocked, list, session, router } = this.#parts;
    const isActive = record.id === list.state.activeId;
    void handleWalletTap({ record, isActive, isLocked }, list, session, router);
  };

  readonly delete = async (record: WalletRecord): Promise<void> => {
    const { list, session, router } = this.#parts;
    if (refusedWhileSwitching(session)) {
      return;
    }
    const wallet = { id: record.id, name: record.displayName };
    // The promise ends when the event has been added, not when the wallet is gone.
    if (await confirmWalletDeletion(wallet, list, session, router)) {
      list.add(new WalletDeleteRequested({ walletId: record.id }));
    }
  };

  readonly restore = (): Promise<void> => this.#add(AppRoutes.restoreFor(this.#parts.coin));

  readonly create = (): Promise<void> =>
    this.#add(AppRoutes.createFor(this.#parts.coin, { inPlace: !this.#parts.isLocked }));

  async #add(location: string): Promise<void> {
    const { isLocked, list, session, router } = this.#parts;
    if (refusedWhileSwitching(session)) {
      return;
    }
    // A locked list skips the question. Otherwise a wallet whose scan has to be interrupted is
    // left only if the user agrees.
    if (!isLocked && needsScanInterrupt(session.wallet) && !(await showStopRecoveryConfirm(router))) {
      return;
    }
    // The list may have been closed while the question was open, and a route pushed then would
    // cover whatever is shown by now.
    if (!list.isClosed) {
      void router.push(location);
    }
  }
}

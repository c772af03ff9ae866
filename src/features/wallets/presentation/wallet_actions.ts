import type { CoinType } from '#/core/coins/coin_type';
import { AppRoutes } from '#/core/navigation/app_routes';
import { decoysLostWithLastWallet } from '#/core/profile/decoys_lost_with_last_wallet';
import type { WalletRecord } from '#/core/registry/wallet_record';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { needsScanInterrupt } from '#/core/wallet/needs_scan_interrupt';
import { showDeleteWalletConfirm } from '#/design_system/alerts/show_delete_wallet_confirm';
import { showStopRecoveryConfirm } from '#/design_system/alerts/show_stop_recovery_confirm';
import type { Router } from '#/toolkit/navigation/router';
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

  readonly open = (record: WalletRecord): void => {
    const { isLocked, list, session, router } = this.#parts;
    void handleWalletTap({ record, isActive: this.#isActive(record), isLocked }, list, session, router);
  };

  readonly delete = async (record: WalletRecord): Promise<void> => {
    const { list, session, router } = this.#parts;
    if (refusedWhileSwitching(session)) {
      return;
    }
    const decoyCount = await decoysLostWithLastWallet();
    if (list.isClosed) {
      return;
    }
    const recovering = this.#isActive(record) && needsScanInterrupt(session.wallet);
    if ((await showDeleteWalletConfirm(router, { decoyCount, recovering })) && !list.isClosed) {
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
    if (!isLocked && needsScanInterrupt(session.wallet) && !(await showStopRecoveryConfirm(router))) {
      return;
    }
    if (!list.isClosed) {
      void router.push(location);
    }
  }

  #isActive({ id }: WalletRecord): boolean {
    return id === this.#parts.list.state.activeId;
  }
}

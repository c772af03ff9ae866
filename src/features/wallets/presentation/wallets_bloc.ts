/*
 * Turns events about the wallets of a coin into states of the list. A load replaces the whole
 * state; switching, unlocking and deleting change parts of it, and report through one-shot signals
 * that last for a single state. `switchingId` is the lock and the cover of the list: it is set
 * before a wait for a wallet to open, and a further switch is ignored while it is set. After a
 * successful switch it stays until `WalletNavigationHandled` arrives or the list is loaded anew.
 */
import type { CoinType } from '#/core/coins/coin_type';
import type { ListWallets } from '#/core/lifecycle/list_wallets';
import type { DeleteWallet } from '#/core/lifecycle/remove/delete_wallet';
import type { SwitchActiveWallet } from '#/core/lifecycle/switch/switch_active_wallet';
import type { WalletSwitchController } from '#/core/lifecycle/switch/wallet_switch_controller';
import type { ActiveWalletStore } from '#/core/registry/active_wallet_store';
import { AppLogger } from '#/core/utils/logger';
import { PhaseTimer } from '#/core/utils/phase_timer';
import { Bloc, type Emitter } from '#/toolkit/bloc';
import { token } from '#/toolkit/locator';
import type { WalletList } from './handle_wallet_tap';
import {
  WalletDeleteRequested,
  WalletNavigationHandled,
  WalletSwitchRequested,
  type WalletsEvent,
  WalletsRequested,
  WalletUnlockTargetRequested,
} from './wallets_event';
import { WalletsState } from './wallets_state';

interface WalletsParts {
  readonly listWallets: Pick<ListWallets, 'call'>;
  readonly switchActiveWallet: Pick<SwitchActiveWallet, 'call'>;
  readonly switchController: Pick<WalletSwitchController, 'start'>;
  readonly deleteWallet: Pick<DeleteWallet, 'call'>;
  readonly activeWallet: Pick<ActiveWalletStore, 'activeWalletId' | 'write'>;
}

type Emit = Emitter<WalletsState>;

/** The wallets of one coin: which there are, opening one, deleting one. */
export class WalletsBloc extends Bloc<WalletsEvent, WalletsState> implements WalletList {
  readonly #parts: WalletsParts;
  /**
   * The coin of the latest load, by which the wallets are listed again after a deletion.
   */
  #coin: CoinType;

  constructor(coin: CoinType, parts: WalletsParts) {
    super(WalletsState.initial);
    this.#coin = coin;
    this.#parts = parts;
    this.on(WalletsRequested, ({ coin }, emit) => this.#load(coin, emit));
    this.on(WalletSwitchRequested, ({ walletId }, emit) => this.#switch(walletId, emit));
    this.on(WalletUnlockTargetRequested, ({ walletId }, emit) => this.#unlock(walletId, emit));
    this.on(WalletNavigationHandled, (_, emit) => emit(this.state.copyWith({ switchingId: null })));
    this.on(WalletDeleteRequested, ({ walletId }, emit) => this.#delete(walletId, emit));
  }

  switchTo(walletId: string): void {
    this.add(new WalletSwitchRequested({ walletId }));
  }

  unlock(walletId: string): void {
    this.add(new WalletUnlockTargetRequested({ walletId }));
  }

  #load(coin: CoinType, emit: Emit): void {
    this.#coin = coin;
    emit(this.state.copyWith({ status: 'loading' }));
    const { activeWallet, listWallets } = this.#parts;
    // Starts from `initial`, not from the present state, so a load also drops a `switchingId` left
    // from before.
    emit(
      WalletsState.initial.copyWith({
        status: 'loaded',
        wallets: listWallets.call(coin),
        activeId: activeWallet.activeWalletId,
      }),
    );
  }

  async #switch(walletId: string, emit: Emit): Promise<void> {
    // Two taps in a row must not start two switches.
    if (this.state.switchingId !== null) {
      return;
    }
    const timer = new PhaseTimer();
    const start = this.#parts.switchController.start(walletId);
    // The screen can change at once: there is no result to wait for here, and the list is not
    // covered.
    if (start.kind === 'optimistic') {
      AppLogger.i(`perf.switch.ui tapToPendingHome=${timer.totalMs}ms`);
      this.#signal(emit, { navigateHome: true });
      return;
    }
    if (start.kind === 'busy') {
      this.#signal(emit, { switchBusy: true });
      return;
    }
    // Has to come before the wait, or a second request would get past the check above.
    emit(this.state.copyWith({ switchingId: walletId }));
    const result = await start.result;
    if (result.ok) {
      // The list stays covered until the screen has changed.
      this.#signal(emit, { navigateHome: true, status: 'loaded' });
    } else {
      // Nothing will follow on another screen, so the cover is taken off together with the
      // message.
      this.#signal(emit, { error: result.failure.localizedMessage(), status: 'loaded', switchingId: null });
    }
  }

  async #unlock(walletId: string, emit: Emit): Promise<void> {
    const { activeWallet } = this.#parts;
    if (activeWallet.activeWalletId !== walletId) {
      // The unlock screen opens the active wallet, so the choice has to be stored before the
      // signal leads there.
      await activeWallet.write(walletId);
    }
    this.#signal(emit, { navigateUnlock: true });
  }

  async #delete(walletId: string, emit: Emit): Promise<void> {
    // Asked before the deletion, since the state may have changed by the time that ends.
    const wasActive = this.state.activeId === walletId;
    const result = await this.#parts.deleteWallet.call(walletId);
    if (!result.ok) {
      this.#signal(emit, { error: result.failure.localizedMessage(), status: 'loaded' });
      return;
    }
    // Listed afresh, so the deleted wallet is gone from it and the first of the rest can take its
    // place.
    const wallets = this.#parts.listWallets.call(this.#coin);
    const next = wallets[0];
    if (wasActive && next) {
      await this.#openNext(next.id, wallets, emit);
      return;
    }
    // If the active wallet was the last one, nothing is active. If another one was deleted, the
    // store still knows which is.
    const activeId = wasActive ? null : this.#parts.activeWallet.activeWalletId;
    emit(this.state.copyWith({ status: 'loaded', wallets, activeId }));
  }

  /** Another wallet takes the place of the one that was open and is gone. */
  async #openNext(walletId: string, wallets: WalletsState['wallets'], emit: Emit): Promise<void> {
    // The shorter list is shown at once but stays covered while the next wallet opens. With 'a'
    // deleted from 'a', 'b' and 'c', that is 'b' and 'c' with `switchingId` at 'b'.
    emit(this.state.copyWith({ status: 'loaded', wallets, switchingId: walletId }));
    const result = await this.#parts.switchActiveWallet.call(walletId);
    if (result.ok) {
      emit(this.state.copyWith({ activeId: walletId, switchingId: null }));
    } else {
      this.#signal(emit, { error: result.failure.localizedMessage(), switchingId: null });
    }
  }

  /** Silence follows at once, or the same signal given again would be no change. */
  #signal(emit: Emit, changes: Partial<WalletsState>): void {
    emit(this.state.copyWith(changes));
    // One-shot fields that `copyWith` is not given fall back to their defaults, while others such
    // as `switchingId` are kept. So the empty object ends the signal and nothing else.
    emit(this.state.copyWith({}));
  }
}

/** The coin is the one whose wallets it begins with. */
export const walletsBlocToken = token<WalletsBloc, CoinType>('WalletsBloc');

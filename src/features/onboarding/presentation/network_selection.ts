/*
 * Gathers the chains, their wallets, the active wallet and the lock into one state for the page.
 * Nearly all of it is read anew by `read` at each change, so there is no copy to keep in step. The
 * exception is `canResumeRestore`, which comes later from an asynchronous read of the journal and
 * is carried over by each redraw until then. `start` sets up the listeners and `close` ends them.
 */
import type { CoinOrderService } from '#/core/assets/coin_order_service';
import type { CoinType } from '#/core/coins/coin_type';
import type { ListWallets } from '#/core/lifecycle/list_wallets';
import type { ActiveWalletStore } from '#/core/registry/active_wallet_store';
import type { WalletRecord } from '#/core/registry/wallet_record';
import type { WalletSessionManager } from '#/core/session/wallet_session_manager';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import { walletListLocked } from '#/features/wallets/presentation/wallet_list_locked';
import { Cubit } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { Value } from '#/toolkit/value';
import type { CloudRestoreEntry } from '../domain/cloud_restore_entry';

export class NetworkSelectionState extends Value<{
  /** All chains, as the user has ordered them. */
  order: readonly CoinType[];
  wallets: ReadonlyMap<CoinType, readonly WalletRecord[]>;
  /** The open wallet, or the one that is being opened. */
  activeWalletId: string | null;
  activeCoin: CoinType | null;
  /** Opening a wallet asks for the PIN. */
  isLocked: boolean;
  /** An interrupted restore from the cloud can go on. */
  canResumeRestore: boolean;
}> {
  get hasWallets(): boolean {
    // Each chain has an entry, an empty list if need be, so the size of the map says nothing about
    // wallets.
    return [...this.wallets.values()].some(({ length }) => length > 0);
  }

  walletsOf(coin: CoinType): readonly WalletRecord[] {
    return this.wallets.get(coin) ?? [];
  }
}

interface NetworkSelectionParts {
  readonly coinOrder: Pick<CoinOrderService, 'order' | 'setOrder'>;
  readonly listWallets: Pick<ListWallets, 'call'>;
  readonly session: WalletSessionManager;
  readonly activeWallet: ActiveWalletStore;
  readonly cloudRestore: CloudRestoreEntry | null;
}

/** The chains with their wallets. */
export class NetworkSelection extends Cubit<NetworkSelectionState> {
  readonly #parts: NetworkSelectionParts;
  #cancels: readonly Cancel[] = [];
  /** An answer counts only until the next question. */
  #journalReads = 0;

  constructor(parts: NetworkSelectionParts) {
    // `read` is a function outside the class because `this` can't be used before `super` returns.
    super(read(parts, false));
    this.#parts = parts;
  }

  /** Follows the session. Whoever shows the page calls `refresh`, also the first time. */
  start(): void {
    const { session, activeWallet } = this.#parts;
    const redraw = () => this.#redraw();
    // A change of the session reads the journal as well; a pending switch or another active wallet
    // only needs a redraw.
    this.#cancels = [
      session.addListener(() => this.refresh()),
      session.pendingSwitch.addListener(redraw),
      activeWallet.addListener(redraw),
    ];
  }

  /** Wallets and restores may have come and gone. */
  refresh(): void {
    this.#redraw();
    void this.#readRestoreJournal();
  }

  reorder(order: readonly CoinType[]): void {
    // The redraw doesn't wait for storing: `order` has the new value at once. If storing fails,
    // the page keeps the new order and the failure is only logged.
    const stored = this.#parts.coinOrder.setOrder(order);
    this.#redraw();
    stored.catch((error) => AppLogger.w(`Networks: their order was not stored (${errorType(error)}).`));
  }

  override close(): void {
    // The listeners go first, so that no change can emit on a closed cubit.
    for (const cancel of this.#cancels) {
      cancel();
    }
    super.close();
  }

  #redraw(): void {
    this.emit(read(this.#parts, this.state.canResumeRestore));
  }

  async #readRestoreJournal(): Promise<void> {
    const { cloudRestore } = this.#parts;
    // Without a cloud to restore from, `canResumeRestore` stays false.
    if (!cloudRestore) {
      return;
    }
    this.#journalReads += 1;
    const reads = this.#journalReads;
    try {
      const journal = await cloudRestore.pendingResume();
      // Reads can overlap. If a second refresh raises the count to 2 while read 1 is under way,
      // the late answer of read 1 finds 2 and is dropped.
      if (reads === this.#journalReads) {
        this.emit(this.state.copyWith({ canResumeRestore: journal !== null }));
      }
    } catch (error) {
      // The state stays as it was: a failed read doesn't show that the restore is gone.
      AppLogger.w(`Networks: the restore journal could not be read (${errorType(error)}).`);
    }
  }
}

function read(
  { coinOrder, listWallets, session, activeWallet }: NetworkSelectionParts,
  canResumeRestore: boolean,
): NetworkSelectionState {
  const { order } = coinOrder;
  // A pending switch goes before the stored wallet: with "zano_1" active and "monero_1" being
  // opened, the state names "monero_1" and its coin.
  const pending = session.pendingSwitch.value;
  return new NetworkSelectionState({
    order,
    wallets: new Map(order.map((coin) => [coin, listWallets.call(coin)])),
    activeWalletId: pending?.walletId ?? activeWallet.activeWalletId,
    activeCoin: pending?.coin ?? activeWallet.currentCoin,
    isLocked: walletListLocked(session),
    canResumeRestore,
  });
}

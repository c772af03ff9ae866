/*
 * A session change runs `#followSession`, which starts two separate jobs for the open wallet: one
 * reads its addresses, the other follows its balance through sync events. Nobody waits for these
 * reads, so each checks with `#isOpen` that its wallet is still the open one before it writes to
 * the registry. A finished sync leads back to `#followSession` while the record has no receive
 * address. Failed reads are logged and not thrown.
 */
import type { Cancel } from '#/toolkit/cancel';
import { nativeAsset } from '../assets/native_asset';
import type { ProfileBound } from '../profile_bound/profile_bound';
import { boundServiceToken } from '../profile_bound/profile_manifest';
import type { WalletSessionManager } from '../session/wallet_session_manager';
import { AppLogger } from '../utils/logger';
import type { LifecycleWallet } from '../wallet/lifecycle_wallet';
import { SyncedSyncStatus } from '../wallet/sync_status';
import { swapPayoutAddressOf } from './swap_payout_address_of';
import type { WalletRegistry } from './wallet_registry';

/** Copies the open wallet's addresses and balance into its record, for lists that show wallets which aren't open. */
export class WalletAddressCacher implements ProfileBound {
  readonly #session: WalletSessionManager;
  readonly #registry: WalletRegistry;
  /** The wallet whose addresses are being read. */
  #cachingId: string | null = null;
  /**
   * Compared by identity, so a wallet opened again as a new object under the same id gets its own
   * listener.
   */
  #watched: LifecycleWallet | null = null;
  #cancelWatch: Cancel = () => {};
  #isReadingBalance = false;

  constructor(session: WalletSessionManager, registry: WalletRegistry) {
    this.#session = session;
    this.#registry = registry;
  }

  start(): void {
    this.#session.addListener(() => this.#followSession());
  }

  /**
   * Nothing here waits, so the old listener is cancelled before the caller gets its promise.
   * Clearing the id lets a wallet with the same id in the next profile start its own address read.
   */
  async resetForProfile(): Promise<void> {
    this.#stopWatching();
    this.#cachingId = null;
  }

  #followSession(): void {
    const { wallet, walletId } = this.#session;
    if (!wallet || walletId === null || !this.#registry.byId(walletId)) {
      this.#stopWatching();
      return;
    }
    if (walletId !== this.#cachingId) {
      this.#cachingId = walletId;
      void this.#cacheAddresses(walletId, wallet);
    }
    this.#watchBalance(walletId, wallet);
  }

  async #cacheAddresses(id: string, wallet: LifecycleWallet): Promise<void> {
    try {
      const address = await wallet.getAddress();
      if (address && this.#isOpen(id)) {
        await this.#registry.setReceiveAddress(id, address);
      }
      await this.#cachePayoutAddress(id, wallet, address);
    } catch {
      AppLogger.w(`WalletAddressCacher: could not cache address for "${id}".`);
    }
    // If the session moved from A to B during the read, `#cachingId` is B by now and belongs to
    // B's read, so A's read must leave it.
    if (this.#cachingId === id) {
      this.#cachingId = null;
    }
  }

  async #cachePayoutAddress(id: string, wallet: LifecycleWallet, receiveAddress: string): Promise<void> {
    try {
      const address = await swapPayoutAddressOf(wallet);
      // When swaps pay out to the receive address, both are equal and the record's payout field
      // isn't written.
      if (address && address !== receiveAddress && this.#isOpen(id)) {
        await this.#registry.setSwapPayoutAddress(id, address);
      }
    } catch {
      AppLogger.w(`WalletAddressCacher: could not cache the payout address for "${id}".`);
    }
  }

  #watchBalance(id: string, wallet: LifecycleWallet): void {
    // The sync listener itself can come through here by way of `#followSession`; without this
    // check it would cancel and replace its own subscription.
    if (wallet === this.#watched) {
      return;
    }
    this.#stopWatching();
    this.#watched = wallet;
    if (!wallet.isRestoreScanActive) {
      void this.#cacheBalance(id);
    }
    try {
      this.#cancelWatch = wallet.syncStatus.listen((status) => {
        if (status instanceof SyncedSyncStatus) {
          void this.#cacheBalance(id);
          if (this.#registry.byId(id)?.receiveAddress === null) {
            this.#followSession(); // After a restore without a node, the wallet learns it only now.
          }
        }
      });
    } catch (error) {
      AppLogger.w(`WalletAddressCacher: could not watch sync for "${id}": ${error}`);
    }
  }

  async #cacheBalance(id: string): Promise<void> {
    const { wallet } = this.#session;
    // A sync that ends during a read is skipped, not queued.
    if (!wallet || !this.#isOpen(id) || this.#isReadingBalance) {
      return;
    }
    this.#isReadingBalance = true;
    try {
      const balances = await wallet.getBalances();
      const balance = balances.get(nativeAsset(wallet.coin).id);
      // One that hasn't looked yet has nothing in it, whatever it holds.
      const isKnown = balance && (balance.total > 0n || wallet.hasSyncedThisSession);
      // A total of 9 with 7 unlocked stores 7. A total of 0 before the first sync stores nothing,
      // so the last known balance stays.
      if (isKnown && this.#isOpen(id)) {
        await this.#registry.setBalance(id, balance.unlocked);
      }
    } catch {
      AppLogger.w(`WalletAddressCacher: could not cache balance for "${id}".`);
    } finally {
      this.#isReadingBalance = false;
    }
  }

  /** Asked after each wait: a late answer may find the registry of another profile. */
  #isOpen(id: string): boolean {
    return this.#session.walletId === id;
  }

  #stopWatching(): void {
    this.#cancelWatch();
    // The no-op keeps a second stop from cancelling the same subscription twice.
    this.#cancelWatch = () => {};
    this.#watched = null;
  }
}

export const walletAddressCacherToken = boundServiceToken<WalletAddressCacher>('WalletAddressCacher');

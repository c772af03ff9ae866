/*
 * Stores one list of asset ids per wallet in the preferences and tells listeners about changes.
 * Reads go straight to the preferences; the stream carries only the changes, and `watchOrder`
 * joins the two by putting the current order in front.
 */
import { token } from '#/toolkit/locator';
import { startingWith } from '#/toolkit/starting_with';
import { BroadcastStream, type Stream } from '#/toolkit/stream';
import type { AppPreferences } from '../preferences/stored_keys';

const keyPrefix = 'asset_order_';

interface OrderChange {
  readonly walletId: string;
  readonly order: readonly string[];
}

/** The order in which the user arranged the assets of each wallet, as lists of asset ids. */
export class AssetOrderService {
  readonly #preferences: AppPreferences;
  /**
   * One stream serves all wallets, so each change names its wallet and `watchOrder` filters by it.
   */
  readonly #changes = new BroadcastStream<OrderChange>();

  constructor(preferences: AppPreferences) {
    this.#preferences = preferences;
  }

  /** Empty while the user has arranged nothing. */
  order(walletId: string): readonly string[] {
    return this.#preferences.getStringList(`${keyPrefix}${walletId}`) ?? [];
  }

  /** The wallet's order now, then after every change. */
  watchOrder(walletId: string): Stream<readonly string[]> {
    const changes: Stream<readonly string[]> = {
      listen: (onValue, onDone) =>
        this.#changes.listen((change) => {
          if (change.walletId === walletId) {
            onValue(change.order);
          }
        }, onDone),
    };
    return startingWith(() => this.order(walletId), changes);
  }

  async setOrder(walletId: string, assetIds: readonly string[]): Promise<void> {
    // A copy, so that a caller who later changes its array does not alter what listeners were
    // given.
    const order = [...assetIds];
    await this.#preferences.setStringList(`${keyPrefix}${walletId}`, order);
    // Comes after the write: if that fails, the caller gets the error and listeners hear of no
    // change.
    this.#changes.emit({ walletId, order });
  }

  async clearOrder(walletId: string): Promise<void> {
    // Clearing a wallet that has no stored order is silent; otherwise listeners receive an empty
    // list.
    if (this.#preferences.containsKey(`${keyPrefix}${walletId}`)) {
      await this.#preferences.remove(`${keyPrefix}${walletId}`);
      this.#changes.emit({ walletId, order: [] });
    }
  }

  /**
   * Derived from the stored keys: `asset_order_w1` yields `w1`.
   */
  get walletIdsWithOrder(): readonly string[] {
    return [...this.#preferences.getKeys()]
      .filter((key) => key.startsWith(keyPrefix) && key !== keyPrefix)
      .map((key) => key.slice(keyPrefix.length));
  }
}

export const assetOrderServiceToken = token<AssetOrderService>('AssetOrderService');

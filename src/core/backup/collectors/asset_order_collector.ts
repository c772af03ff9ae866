/*
 * Carries the arranged order of assets between its service and a backup section, one record for
 * each wallet that has an order. Before the base class gathers the records, wallets that can't be
 * named in a backup are noted in the context; settingsOf, store and clear then deal with one
 * wallet at a time.
 */
import type { AssetOrderService } from '../../assets/asset_order_service';
import type { JsonObject } from '../../utils/json_object';
import type { RecordData } from '../format/records/record_set';
import { assetOrderSection } from '../format/sections/wallet_setting_sections';
import type { WalletIdentity } from '../seeds/wallet_identity_map';
import type { CollectContext } from './collect_context';
import type { PresentWallets } from './present_wallets';
import { textsIn } from './texts_in';
import { WalletSettingsCollector } from './wallet_settings_collector';

/** How the user arranged the assets of each wallet. */
export class AssetOrderCollector extends WalletSettingsCollector {
  readonly codec = assetOrderSection;
  readonly #orders: AssetOrderService;

  constructor(orders: AssetOrderService, wallets: PresentWallets) {
    super(wallets);
    this.#orders = orders;
  }

  protected override held(context: CollectContext): RecordData {
    // Records go by wallet identity, so the order of a wallet without one would drop out
    // unnoticed. The context keeps its local id instead.
    for (const walletId of this.#orders.walletIdsWithOrder) {
      if (!context.identities.byLocalId.has(walletId)) {
        context.walletsWithoutFingerprint.add(walletId);
      }
    }
    return super.held(context);
  }

  /**
   * An empty order gives null and not an empty list, so a wallet that nobody arranged gets no
   * record.
   */
  protected settingsOf({ localId }: WalletIdentity): JsonObject | null {
    const order = this.#orders.order(localId);
    return order.length > 0 ? { order } : null;
  }

  protected store(walletId: string, { order }: JsonObject): Promise<void> {
    return this.#orders.setOrder(walletId, textsIn(order));
  }

  protected clear(walletId: string): Promise<void> {
    return this.#orders.clearOrder(walletId);
  }
}

import type { AssetVisibilityService } from '#/core/assets/asset_visibility_service';
import { nativeAsset } from '#/core/assets/native_asset';
import type { SendRepository } from '#/core/payments/send_repository';
import type { AppPreferences } from '#/core/preferences/stored_keys';
import type { PriceService, UsdPrices } from '#/core/prices/price_service';
import type { SharedNotesSyncService } from '#/core/shared_notes/shared_notes_sync_service';
import { AppLogger } from '#/core/utils/logger';
import type { GetBalances } from '#/core/wallet_data/get_balances';
import { allThereIs, inPreferredUnit } from './send_inputs';
import type { SendScope } from './send_scope';

export interface SendSources {
  readonly getBalances: Pick<GetBalances, 'call'>;
  readonly visibility: Pick<AssetVisibilityService, 'enabled'>;
  readonly sharedNotes: Pick<SharedNotesSyncService, 'isEnabledForSession'>;
  readonly prices: Pick<PriceService, 'usdPrices' | 'cachedUsdPrices'>;
  readonly preferences: AppPreferences;
  readonly repository: Pick<SendRepository, 'feeRateEstimates' | 'supportsRatePricing'>;
}

/** Reads what there is to send, what it's worth and what sending costs. What the user has filled in stays. */
export class SendFundsReads {
  readonly #sources: SendSources;
  #latest = 0;

  constructor(sources: SendSources) {
    this.#sources = sources;
  }

  /** With something else on the screen until the balances are there. */
  async load(send: SendScope): Promise<void> {
    send.change({ status: 'loadingBalances', failure: null });
    await this.#read(send);
  }

  /** Below the form, which somebody is filling in. */
  refresh(send: SendScope): Promise<void> {
    return this.#read(send);
  }

  async #read(send: SendScope): Promise<void> {
    this.#latest += 1;
    const read = this.#latest;
    const { getBalances, preferences, prices, sharedNotes, visibility } = this.#sources;
    const balances = await getBalances.call();
    if (read !== this.#latest) {
      return;
    }
    const isLoading = send.state.status === 'loadingBalances';
    if (!balances.ok) {
      AppLogger.w(`Send: balances unavailable: ${balances.failure.message}`);
      if (isLoading) {
        send.change({ status: 'loadFailure', failure: balances.failure });
      }
      return;
    }
    send.change({
      balances: balances.value,
      enabledAssetIds: visibility.enabled,
      sharedNotesEnabled: sharedNotes.isEnabledForSession(),
    });
    keepAll(send);
    const { asset, selectableAssets } = send.state;
    if (isLoading) {
      const chosen = selectableAssets.find(({ id }) => id === asset.id) ?? selectableAssets[0];
      send.change({ status: 'form', asset: chosen });
    }

    // The fee is told in dollars too, also where its coin is hidden.
    const native = nativeAsset(send.state.coin);
    const assets = [...selectableAssets.filter(({ id }) => id !== native.id), native];
    const price = (usdPrices: UsdPrices) => {
      send.change({ usdPrices, ...inPreferredUnit(send.state, usdPrices, preferences) });
      keepAll(send);
    };
    if (!send.state.usdPricesLoaded) {
      price(prices.cachedUsdPrices(assets));
    }
    const usdPrices = await prices.usdPrices(assets);
    if (read === this.#latest) {
      price(usdPrices);
      send.change({ usdPricesLoaded: true });
      await this.#readFeeRates(send);
    }
  }

  async #readFeeRates(send: SendScope): Promise<void> {
    const { repository } = this.#sources;
    if (!send.state.usesSelectedRate || !repository.supportsRatePricing) {
      return;
    }
    const estimates = await repository.feeRateEstimates();
    if (estimates.ok) {
      send.change({ feeRates: estimates.value });
    } else {
      AppLogger.w(`Send: fee-rate estimates unavailable: ${estimates.failure.message}`);
    }
  }
}

/** Who sends all there is means what has come in since, too. A review has its own figure. */
function keepAll(send: SendScope): void {
  if (send.state.sendsAll && send.state.status === 'form') {
    send.change(allThereIs(send.state));
  }
}

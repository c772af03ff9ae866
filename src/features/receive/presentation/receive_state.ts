import { chainCapabilities } from '#/config/chain_capabilities';
import { dollarTokenAssetId } from '#/config/deployment';
import type { Asset } from '#/core/assets/asset';
import type { CoinType } from '#/core/coins/coin_type';
import type { Failure } from '#/core/error/failures';
import type { UsdPrices } from '#/core/prices/price_service';
import type { ReceiveAddressKind } from '#/core/wallet/receive_address_kind';
import type { SyncStatus } from '#/core/wallet/sync_status';
import { Value } from '#/toolkit/value';

export type ReceiveStatus = 'initial' | 'loading' | 'loaded' | 'error';

export class ReceiveState extends Value<{
  /** What the user asks to be paid in. */
  readonly asset: Asset;
  readonly coin: CoinType;
  /** To choose from, in their order. */
  readonly assets: readonly Asset[];
  readonly status: ReceiveStatus;
  /** That of the selected kind, where there are kinds. */
  readonly address: string | null;
  /** Of the last address request. */
  readonly failure: Failure | null;
  readonly syncStatus: SyncStatus;
  readonly usdPrices: UsdPrices;
  /** Empty when there is nothing to choose. */
  readonly addressKinds: ReadonlyMap<ReceiveAddressKind, string>;
  readonly addressKind: ReceiveAddressKind;
  /** Whether the account exists on its chain; null while unknown, and for chains that open no accounts. */
  readonly accountActivated: boolean | null;
  /** Real ones sent to the address would not show. */
  readonly holdsPracticeCoins: boolean;
}> {
  /** Dollars for one whole unit of the asset. */
  get usdPrice(): number | null {
    return this.asset.id === dollarTokenAssetId ? 1 : (this.usdPrices.get(this.asset.id) ?? null);
  }

  /** Whoever pays the shown address can read a memo in the request. */
  get takesMemo(): boolean {
    return chainCapabilities[this.coin.name].shieldedPools && this.addressKind !== 'transparent';
  }
}

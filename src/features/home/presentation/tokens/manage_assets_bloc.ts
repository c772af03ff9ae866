/*
 * Keeps the list of the wallet's assets, the search query and the set of assets that are switched
 * on. Loading reads the balances, drops disguised ones, sorts the rest and takes the enabled ids
 * from the visibility service. A toggle only writes to that service; its stream then brings the
 * new set back as an event of the bloc's own. Loads may overlap, and a counter makes sure that
 * only the latest one gives its result.
 */
import type { AssetBalance } from '#/core/assets/asset_balance';
import type { AssetVisibilityService } from '#/core/assets/asset_visibility_service';
import { compareAssets } from '#/core/assets/compare_assets';
import { isMoneroInDisguise } from '#/core/assets/receivable_assets';
import type { GetBalances } from '#/core/wallet_data/get_balances';
import { Bloc, type Emitter } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import {
  type ManageAssetsEvent,
  ManageAssetsLoadRequested,
  ManageAssetsSearchChanged,
  ManageAssetsToggled,
  ManageAssetsVisibilityChanged,
} from './manage_assets_event';
import { ManageAssetsState } from './manage_assets_state';

/** Which of the open wallet's assets its home shows. It belongs to one session. */
export class ManageAssetsBloc extends Bloc<ManageAssetsEvent, ManageAssetsState> {
  readonly #getBalances: Pick<GetBalances, 'call'>;
  readonly #visibility: Pick<AssetVisibilityService, 'enabled' | 'setEnabled' | 'watchEnabled'>;
  readonly #cancelVisibility: Cancel;
  /**
   * The number of the latest load.
   */
  #loads = 0;

  constructor(
    getBalances: Pick<GetBalances, 'call'>,
    visibility: Pick<AssetVisibilityService, 'enabled' | 'setEnabled' | 'watchEnabled'>,
  ) {
    super(ManageAssetsState.initial);
    this.#getBalances = getBalances;
    this.#visibility = visibility;
    this.on(ManageAssetsLoadRequested, (_, emit) => this.#load(emit));
    // The new state comes by way of the service, once it is stored.
    this.on(ManageAssetsToggled, ({ assetId, enabled }) => visibility.setEnabled(assetId, enabled));
    this.on(ManageAssetsSearchChanged, ({ query }, emit) => emit(this.state.copyWith({ query })));
    this.on(ManageAssetsVisibilityChanged, ({ enabledAssetIds }, emit) =>
      emit(this.state.copyWith({ enabledAssetIds })),
    );
    // Comes after the handlers are registered, so a set that arrives at once already has one.
    this.#cancelVisibility = visibility
      .watchEnabled()
      .listen((enabledAssetIds) => this.add(new ManageAssetsVisibilityChanged({ enabledAssetIds })));
  }

  override close(): void {
    // Cancelled first, so that no later change adds an event to a closed bloc.
    this.#cancelVisibility();
    super.close();
  }

  async #load(emit: Emitter<ManageAssetsState>): Promise<void> {
    this.#loads += 1;
    // If a second load starts while the first one waits, the counter is at 2 and the first still
    // holds 1, so its answer is dropped, whether it succeeded or failed.
    const load = this.#loads;
    // Only the status changes, so the assets of an earlier load stay in the state, as they also do
    // after an error.
    emit(this.state.copyWith({ status: 'loading' }));
    const balances = await this.#getBalances.call();
    // An older answer may lack the token that was added meanwhile.
    if (load !== this.#loads) {
      return;
    }
    emit(
      this.state.copyWith(
        balances.ok
          ? {
              status: 'loaded',
              assets: inOrder(balances.value),
              enabledAssetIds: this.#visibility.enabled,
            }
          : { status: 'error' },
      ),
    );
  }
}

/**
 * Works on an array of its own, so sorting leaves the map as it was.
 */
function inOrder(balances: ReadonlyMap<string, AssetBalance>): readonly AssetBalance[] {
  return [...balances.values()]
    .filter(({ asset }) => !isMoneroInDisguise(asset))
    .sort((a, b) => compareAssets(a.asset, b.asset));
}

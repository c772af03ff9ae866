/*
 * Reads what the receive screen shows and keeps it current. A request event starts a load that
 * emits after its steps: first the address, then address kinds, assets and prices, so the address
 * is in the state before the rest is known. Choosing an asset or a kind only copies the state,
 * without asking the wallet again. Statuses from the wallet's sync stream come in as events too,
 * and a synced one queues a new request while no address has been read. A failed address ends the
 * load, whereas missing kinds or balances leave the earlier values standing.
 */
import { spendKeyIn } from '#/core/address/codecs/practice_zano_address';
import type { AssetVisibilityService } from '#/core/assets/asset_visibility_service';
import { initialAssetsFor, receivableAssets } from '#/core/assets/receivable_assets';
import type { PriceService } from '#/core/prices/price_service';
import { AppLogger } from '#/core/utils/logger';
import { capabilityOf } from '#/core/wallet/capability_of';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { SyncedSyncStatus, type SyncStatus } from '#/core/wallet/sync_status';
import type { GetBalances } from '#/core/wallet_data/get_balances';
import type { GetReceiveAddress } from '#/core/wallet_data/get_receive_address';
import { Bloc, type Emitter } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { token } from '#/toolkit/locator';
import {
  ReceiveAddressKindSelected,
  ReceiveAddressRequested,
  ReceiveAssetSelected,
  type ReceiveEvent,
  ReceiveSyncStatusChanged,
} from './receive_event';
import { ReceiveState } from './receive_state';

/**
 * Each part is narrowed to the members used here, so any object that has them will do.
 */
interface ReceiveParts {
  readonly getReceiveAddress: Pick<GetReceiveAddress, 'call'>;
  readonly getBalances: Pick<GetBalances, 'call'>;
  readonly wallet: Pick<WalletBase, 'coin' | 'currentSyncStatus' | 'isAccountActivated' | 'syncStatus'>;
  readonly visibility: Pick<AssetVisibilityService, 'enabled'>;
  readonly prices: Pick<PriceService, 'usdPrices'>;
}

type Emit = Emitter<ReceiveState>;

/** Where the open wallet can be paid, and in what. It belongs to one session. */
export class ReceiveBloc extends Bloc<ReceiveEvent, ReceiveState> {
  readonly #parts: ReceiveParts;
  readonly #cancelSync: Cancel;

  constructor(parts: ReceiveParts) {
    const { coin, currentSyncStatus, isAccountActivated, syncStatus } = parts.wallet;
    // No balance has been read yet, so the list follows from the coin alone, and its first entry
    // is the starting selection.
    const assets = initialAssetsFor(coin);
    super(
      new ReceiveState({
        asset: assets[0],
        coin,
        assets,
        status: 'initial',
        address: null,
        failure: null,
        syncStatus: currentSyncStatus,
        usdPrices: new Map(),
        addressKinds: new Map(),
        addressKind: 'unified',
        accountActivated: isAccountActivated,
        holdsPracticeCoins: false,
      }),
    );
    this.#parts = parts;
    this.on(ReceiveAddressRequested, (_, emit) => this.#load(emit));
    this.on(ReceiveAssetSelected, ({ asset }, emit) => emit(this.state.copyWith({ asset })));
    // The kind and its address change in one emit, so the state never pairs one kind with the
    // address of another. A kind that the map doesn't hold is ignored, as is every kind while the
    // map is empty.
    this.on(ReceiveAddressKindSelected, ({ kind: addressKind }, emit) => {
      const address = this.state.addressKinds.get(addressKind);
      if (address !== undefined) {
        emit(this.state.copyWith({ addressKind, address }));
      }
    });
    this.on(ReceiveSyncStatusChanged, ({ status }, emit) => this.#followSync(status, emit));
    // Listening starts after the handlers are registered, so a status that arrives finds its
    // handler.
    this.#cancelSync = syncStatus.listen((status) => this.add(new ReceiveSyncStatusChanged({ status })));
  }

  override close(): void {
    // The stream is let go first, so that no status is added to a closed bloc.
    this.#cancelSync();
    super.close();
  }

  async #load(emit: Emit): Promise<void> {
    emit(this.state.copyWith({ status: 'loading' }));
    const address = await this.#parts.getReceiveAddress.call();
    // Without an address the other steps are skipped. The 'error' status also lets #followSync ask
    // again when the wallet is synced.
    if (!address.ok) {
      emit(this.state.copyWith({ status: 'error', failure: address.failure }));
      return;
    }
    // Practice addresses of Zano are known by their looks, those of Zcash are like any others.
    const holdsPracticeCoins =
      spendKeyIn(address.value) !== null ||
      (capabilityOf(this.#parts.wallet, 'ReceiveAddressKindsOps')?.holdsPracticeCoins ?? false);
    emit(this.state.copyWith({ status: 'loaded', address: address.value, holdsPracticeCoins }));
    // The steps run one after another because each builds on the state left by the last: prices
    // are asked for the assets that #loadAssets has just put there.
    await this.#loadAddressKinds(address.value, emit);
    await this.#loadAssets(emit);
    await this.#loadPrices(emit);
  }

  /**
   * Puts the address of the selected kind in place of the plain one. Fewer than two kinds offer no
   * choice, so then the state stays as it is.
   */
  async #loadAddressKinds(plainAddress: string, emit: Emit): Promise<void> {
    try {
      const addressKinds = await capabilityOf(
        this.#parts.wallet,
        'ReceiveAddressKindsOps',
      )?.receiveAddresses();
      if (!addressKinds || addressKinds.size < 2) {
        return;
      }
      // The state is read after the wait, so a kind chosen before a reload is kept if it is still
      // offered. Otherwise 'unified' is taken, and the plain address stands in if the map lacks
      // that as well.
      const addressKind = addressKinds.has(this.state.addressKind) ? this.state.addressKind : 'unified';
      const address = addressKinds.get(addressKind) ?? plainAddress;
      emit(this.state.copyWith({ addressKinds, addressKind, address }));
    } catch (error) {
      // The plain address is already in the state, so a failure here is only logged, and the
      // assets and prices still load.
      AppLogger.d(`Receive: address kinds unavailable: ${error}`);
    }
  }

  async #loadAssets(emit: Emit): Promise<void> {
    const balances = await this.#parts.getBalances.call();
    if (!balances.ok) {
      return;
    }
    const assets = receivableAssets(this.state.coin, balances.value, this.#parts.visibility.enabled);
    const [first] = assets;
    // The state needs a selected asset, so an empty list changes nothing.
    if (first) {
      // The selection is looked up by id in the new list, which may hold other objects for the
      // same asset. If it is gone, the first asset takes its place.
      const asset = assets.find(({ id }) => id === this.state.asset.id) ?? first;
      emit(this.state.copyWith({ assets, asset }));
    }
  }

  async #loadPrices(emit: Emit): Promise<void> {
    const usdPrices = await this.#parts.prices.usdPrices(this.state.assets);
    // An empty answer doesn't wipe the prices of an earlier load.
    if (usdPrices.size > 0) {
      emit(this.state.copyWith({ usdPrices }));
    }
  }

  #followSync(syncStatus: SyncStatus, emit: Emit): void {
    // An account that was seen once doesn't become unknown again.
    const accountActivated = this.#parts.wallet.isAccountActivated ?? this.state.accountActivated;
    emit(this.state.copyWith({ syncStatus, accountActivated }));
    const { status } = this.state;
    // Only 'initial' and 'error' lead to a new request. While one is 'loading' or has 'loaded',
    // further synced statuses don't start another.
    if (syncStatus instanceof SyncedSyncStatus && (status === 'initial' || status === 'error')) {
      this.add(new ReceiveAddressRequested());
    }
  }
}

export const receiveBlocToken = token<ReceiveBloc>('ReceiveBloc');

import { nativeAsset } from '#/core/assets/native_asset';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import type { SyncStatus } from '#/core/wallet/sync_status';
import { Cubit } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { Value } from '#/toolkit/value';

class OpenWalletState extends Value<{
  /** Null while it isn't known. */
  readonly address: string | null;
  /** Of the chain's own coin. */
  readonly balance: bigint | null;
  readonly sync: SyncStatus;
}> {}

/** What the open wallet says of itself. It belongs to one session: another one needs another holder. */
export class OpenWallet extends Cubit<OpenWalletState> {
  readonly #wallet: WalletBase;
  #cancelSync: Cancel = () => {};

  constructor(wallet: WalletBase) {
    super(new OpenWalletState({ address: null, balance: null, sync: wallet.currentSyncStatus }));
    this.#wallet = wallet;
  }

  override close(): void {
    this.#cancelSync();
    super.close();
  }

  async start(): Promise<void> {
    this.#cancelSync = this.#wallet.syncStatus.listen((sync) => {
      this.emit(this.state.copyWith({ sync }));
      void this.#read();
    });
    void this.#read();
    try {
      await this.#wallet.startSync();
    } catch (error) {
      AppLogger.w(`Home: the sync did not start (${errorType(error)}).`);
    }
  }

  /** Engines answer neither question at any time; the next status asks again. */
  async #read(): Promise<void> {
    try {
      const address = this.state.address ?? (await this.#wallet.getAddress());
      this.emit(this.state.copyWith({ address }));
      const balances = await this.#wallet.getBalances();
      const balance = balances.get(nativeAsset(this.#wallet.coin).id)?.total;
      this.emit(this.state.copyWith({ balance }));
    } catch (error) {
      AppLogger.i(`Home: the wallet could not be read (${errorType(error)}).`);
    }
  }
}

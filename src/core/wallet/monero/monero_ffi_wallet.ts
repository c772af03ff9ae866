import type { DeviceClock } from '#/platform/clock/device_clock';
import type { FileSystem } from '#/platform/files/file_system';
import type { Stream } from '#/toolkit/stream';
import { AssetBalance } from '../../assets/asset_balance';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import { WalletException } from '../../error/exceptions';
import { engineNodeAddress } from '../../nodes/engine_node_address';
import type { NodeFailover, NodeHealthCheck } from '../../nodes/node_failover';
import { AppLogger } from '../../utils/logger';
import { FeeRateEstimates } from '../fee_rate_estimates';
import type { LifecycleWallet, WalletRestore } from '../lifecycle_wallet';
import type { Node } from '../node';
import type { PendingTransaction } from '../pending_transaction';
import { SyncStatusSource } from '../sync/sync_status_source';
import { ConnectingSyncStatus, SyncingSyncStatus, type SyncStatus } from '../sync_status';
import type {
  RatePricedEngineOps,
  RatePricedOrder,
  RestoreHeightOps,
  TransferOrder,
  WalletEngineOps,
} from '../wallet_capabilities';
import type { WalletKeyMaterial } from '../wallet_key_material';
import type { WalletTransfer } from '../wallet_transfer';
import type { MoneroPending } from './build_transaction';
import type { MoneroEngines } from './monero_engines';
import { MoneroPendingTransaction } from './monero_pending_transaction';
import { moneroTransfersPage } from './monero_transfers_page';
import { type MoneroWalletFile, MoneroWorker } from './monero_worker';
import { newMoneroWalletScanStart } from './new_monero_wallet_scan_start';
import { storeQuietly } from './store_quietly';
import { SyncLife } from './sync_life';
import { SyncLoop } from './sync_loop';

interface MoneroWalletServices {
  readonly engines: MoneroEngines;
  readonly files: FileSystem;
  readonly clock: DeviceClock;
  /** The address of the node to begin with, with its scheme. */
  readonly nodeUrl: string;
  readonly nodeFailover: NodeFailover;
  readonly nodeHealthCheck: NodeHealthCheck;
  /** The wallet never gets a node and never syncs. Default: false. */
  readonly offline?: boolean;
}

/** The Monero wallet. The engine keeps the keys, the history and the sync; this side asks, and looks after its node. */
export class MoneroFfiWallet
  implements LifecycleWallet, WalletEngineOps, RatePricedEngineOps, RestoreHeightOps
{
  readonly coin = CoinType.monero;
  readonly isAccountActivated = null;
  readonly #file: MoneroWalletFile;
  readonly #clock: DeviceClock;
  readonly #worker: MoneroWorker;
  readonly #life = new SyncLife();
  readonly #statuses = new SyncStatusSource();
  /** Null for an offline wallet. */
  readonly #sync: SyncLoop | null;

  constructor({ path, password }: MoneroWalletFile, services: MoneroWalletServices) {
    this.#file = { path, password };
    this.#clock = services.clock;
    this.#worker = new MoneroWorker(services.engines, services.files);
    this.#sync = services.offline
      ? null
      : new SyncLoop({
          worker: this.#worker,
          life: this.#life,
          statuses: this.#statuses,
          clock: services.clock,
          nodeAddress: services.nodeUrl,
          nodeFailover: services.nodeFailover,
          nodeHealthCheck: services.nodeHealthCheck,
        });
  }

  get isClosed(): boolean {
    return this.#life.isClosed;
  }

  get syncStatus(): Stream<SyncStatus> {
    return this.#statuses.stream;
  }

  get currentSyncStatus(): SyncStatus {
    return this.#statuses.current;
  }

  get hasSyncedThisSession(): boolean {
    return this.#statuses.hasSyncedThisSession;
  }

  get isRestoreScanActive(): boolean {
    return !this.hasSyncedThisSession && this.currentSyncStatus instanceof SyncingSyncStatus;
  }

  async open(): Promise<void> {
    if (!this.#worker.isOpen) {
      this.#showConnecting();
      await this.#worker.open(this.#file);
      this.#sync?.bindOnStart({ isNewWallet: false });
    }
  }

  async generate(): Promise<string> {
    this.#ensureNotOpen('generate');
    this.#showConnecting();
    const scanStart = newMoneroWalletScanStart(new Date(this.#clock.now()));
    const seed = await this.#worker.generate(this.#file, scanStart);
    this.#sync?.bindOnStart({ isNewWallet: true });
    return seed;
  }

  async restore({ seed, passphrase, restoreHeight }: WalletRestore): Promise<void> {
    this.#ensureNotOpen('restore');
    this.#showConnecting();
    await this.#worker.restore({
      ...this.#file,
      seed,
      seedOffset: passphrase,
      restoreHeight: restoreHeight ?? 0,
      bindAddress: this.#sync && engineNodeAddress(this.#sync.nodeAddress),
    });
  }

  store(): Promise<void> {
    return this.#worker.store();
  }

  async close(): Promise<void> {
    if (this.#life.isClosed) {
      return;
    }
    this.#life.isClosed = true;
    this.#sync?.stop();
    try {
      await this.#worker.close();
    } finally {
      this.#statuses.close();
    }
  }

  closeForSwitch(): Promise<void> {
    return this.close();
  }

  async connectToNode({ address }: Node): Promise<void> {
    await this.#sync?.connectToNode(address);
  }

  async startSync(): Promise<void> {
    if (this.#life.isClosed) {
      return;
    }
    if (!this.#sync) {
      AppLogger.d('Monero: an offline wallet does not sync');
    }
    await this.#sync?.start();
  }

  async pauseSync(): Promise<void> {
    await this.#sync?.pause();
  }

  async resumeSync(): Promise<void> {
    this.#sync?.resume();
  }

  async rescan(): Promise<void> {
    await this.#sync?.rescan();
  }

  getAddress(): Promise<string> {
    return this.#worker.getAddress();
  }

  async getBalances(): Promise<ReadonlyMap<string, AssetBalance>> {
    const asset = nativeAsset(CoinType.monero);
    return new Map([[asset.id, new AssetBalance({ asset, ...(await this.#worker.getBalances()) })]]);
  }

  getKeyMaterial(seedPassword = ''): Promise<WalletKeyMaterial> {
    return this.#worker.getKeyMaterial(seedPassword);
  }

  getRestoreInfo(seedPassword: string): Promise<string> {
    return this.#worker.getSeed(seedPassword);
  }

  restoreHeight(): Promise<number> {
    return this.#worker.refreshFromBlockHeight();
  }

  /** The size of a page is fixed. */
  async getTransfersPage({ offset }: { limit: number; offset: number }): Promise<readonly WalletTransfer[]> {
    return moneroTransfersPage(await this.#worker.getHistory(), offset);
  }

  validateAddress(address: string): Promise<boolean> {
    return this.#worker.validateAddress(address.trim());
  }

  async submitTransfer({ amount, assetId, destination }: TransferOrder): Promise<string> {
    ensureMonero(assetId);
    const pending = await this.#worker.buildTransaction({ amount, address: destination });
    return this.#broadcast(pending);
  }

  /** The engine chooses the fee. */
  async estimateFeeRates(): Promise<FeeRateEstimates> {
    return new FeeRateEstimates({ slow: 0, normal: 0, fast: 0 });
  }

  async buildRatePricedTransfer(order: RatePricedOrder): Promise<PendingTransaction> {
    const { amount, asset, destination, sweep } = order;
    ensureMonero(asset.id);
    const pending = await this.#worker.buildTransaction({ amount, address: destination, sweep });
    return new MoneroPendingTransaction(pending, () => this.#broadcast(pending));
  }

  async #broadcast(pending: MoneroPending): Promise<string> {
    const id = await this.#worker.commitTransaction(pending);
    void storeQuietly(this.#worker);
    return id;
  }

  #showConnecting(): void {
    if (this.#sync) {
      this.#statuses.emit(ConnectingSyncStatus.instance);
    }
  }

  #ensureNotOpen(operation: 'generate' | 'restore'): void {
    if (this.#worker.isOpen) {
      throw new WalletException(`${operation}() called on an already-open wallet`);
    }
  }
}

function ensureMonero(assetId: string): void {
  if (assetId !== nativeAsset(CoinType.monero).id) {
    throw new RangeError(`MoneroFfiWallet cannot send ${assetId}`);
  }
}

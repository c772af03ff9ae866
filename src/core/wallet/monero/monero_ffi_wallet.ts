/*
 * Brings the Monero engine, its sync loop and its payments together as one wallet. Questions about
 * keys, balances and history go to the worker, node matters go to the sync loop, and payments go
 * through the sends, which use the same worker and a sealed payment file. Each poll of the sync
 * loop also lets the sends look at what is under way, so an offline wallet has no such polls.
 * Opening needs its order: first the worker, then the payment records, then the node.
 */
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { FileSystem } from '#/platform/files/file_system';
import { AssetBalance } from '../../assets/asset_balance';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import type { NodeFailover, NodeHealthCheck } from '../../nodes/node_failover';
import { AppLogger } from '../../utils/logger';
import { ChainWallet } from '../chain_wallet';
import { newMoneroWalletScanStart } from '../estimate_monero_restore_height';
import { FeeRateEstimates } from '../fee_rate_estimates';
import type { LifecycleWallet, WalletRestore } from '../lifecycle_wallet';
import type { Node } from '../node';
import { payAtOnce } from '../payments/pay_at_once';
import { PaymentFile } from '../payments/payment_file';
import type { PaymentStanding } from '../payments/payment_under_way';
import { SealedPaymentFiles } from '../payments/sealed_payment_files';
import type { PendingTransaction } from '../pending_transaction';
import { ConnectingSyncStatus, SyncingSyncStatus } from '../sync_status';
import type {
  PageRequest,
  RatePricedEngineOps,
  RatePricedOrder,
  RestoreHeightOps,
  TransferOrder,
  TransfersPage,
  WalletEngineOps,
} from '../wallet_capabilities';
import type { WalletKeyMaterial } from '../wallet_key_material';
import type { MoneroEngines } from './monero_engines';
import { MoneroSends } from './monero_sends';
import { MoneroSyncLoop } from './monero_sync_loop';
import { moneroTransferOf, moneroTransfersPage } from './monero_transfers_page';
import { type MoneroWalletFile, MoneroWorker } from './monero_worker';

interface MoneroWalletServices {
  readonly engines: MoneroEngines;
  readonly files: FileSystem;
  readonly clock: DeviceClock;
  /** The node to begin with. */
  readonly nodeUrl: string;
  readonly nodeFailover: NodeFailover;
  readonly nodeHealthCheck: NodeHealthCheck;
  /** The wallet never gets a node and never syncs. Default: false. */
  readonly offline?: boolean;
}

/** The Monero wallet. The engine keeps the keys, the history and the sync; this side asks, and looks after its node. */
export class MoneroFfiWallet
  extends ChainWallet
  implements LifecycleWallet, WalletEngineOps, RatePricedEngineOps, RestoreHeightOps
{
  readonly coin = CoinType.monero;
  /**
   * The path and the password serve twice: for the engine's wallet and for the sealed payment file
   * that goes with it.
   */
  readonly #file: MoneroWalletFile;
  readonly #clock: DeviceClock;
  readonly #worker: MoneroWorker;
  readonly #payments: PaymentFile;
  readonly #sends: MoneroSends;
  /** Null for an offline wallet. */
  readonly #sync: MoneroSyncLoop | null;

  constructor({ path, password }: MoneroWalletFile, services: MoneroWalletServices) {
    super();
    this.#file = { path, password };
    this.#clock = services.clock;
    this.#worker = new MoneroWorker(services.engines, services.files);
    const files = new SealedPaymentFiles(services.files, password);
    // Closing is asked through a function, because the answer changes later: the sends ask it
    // again just before a payment leaves.
    this.#payments = new PaymentFile(files, path, () => this.isClosed);
    this.#sends = new MoneroSends({
      worker: this.#worker,
      clock: services.clock,
      file: this.#payments,
      onNews: () => this.statuses.tellNews(),
    });
    // Without a loop, the optional calls below do nothing, so node and sync requests to an offline
    // wallet simply resolve.
    this.#sync = services.offline
      ? null
      : new MoneroSyncLoop({
          worker: this.#worker,
          statuses: this.statuses,
          clock: services.clock,
          nodeUrl: services.nodeUrl,
          nodeFailover: services.nodeFailover,
          nodeHealthCheck: services.nodeHealthCheck,
          // Not awaited, so a slow daemon doesn't hold up the poll. A follow that still runs makes
          // the next one return at once, so they don't pile up.
          onPoll: () => void this.#sends.follow(),
        });
  }

  get isOpen(): boolean {
    return this.#worker.isOpen;
  }

  get nodeUrl(): string | null {
    return this.#sync?.nodeUrl ?? null;
  }

  /**
   * Counts only until the first completed sync of a session; catching up with new blocks after
   * that is no restore scan.
   */
  override get isRestoreScanActive(): boolean {
    return !this.hasSyncedThisSession && this.currentSyncStatus instanceof SyncingSyncStatus;
  }

  /**
   * Does nothing when the wallet is already open.
   */
  async open(): Promise<void> {
    if (!this.isOpen) {
      this.#showConnecting();
      await this.#worker.open(this.#file);
      // Needs the open worker, because it tells the engine which coins are bound by payments under
      // way. It comes before the node is bound, so that the records are read by the time the polls
      // begin.
      await this.#sends.resume();
      this.#sync?.bindOnStart({ isNewWallet: false });
    }
  }

  async generate(): Promise<string> {
    this.ensureNotOpen('generate');
    this.#showConnecting();
    // A new wallet can have no older transfers, so its scan may start near the present time of the
    // device.
    const scanStart = newMoneroWalletScanStart(new Date(this.#clock.now()));
    const seed = await this.#worker.generate(this.#file, scanStart);
    this.#sync?.bindOnStart({ isNewWallet: true });
    return seed;
  }

  async restore({ seed, passphrase, restoreHeight }: WalletRestore): Promise<void> {
    this.ensureNotOpen('restore');
    this.#showConnecting();
    // The passphrase goes to the engine as the seed offset. Without a known height the scan starts
    // at block 0, which is slow but misses nothing. The node goes along in the same request, or
    // null when offline.
    await this.#worker.restore({
      ...this.#file,
      seed,
      seedOffset: passphrase,
      restoreHeight: restoreHeight ?? 0,
      nodeUrl: this.#sync?.nodeUrl ?? null,
    });
  }

  store(): Promise<void> {
    return this.#worker.store();
  }

  async connectToNode({ address }: Node): Promise<void> {
    await this.#sync?.connectToNode(address);
  }

  async startSync(): Promise<void> {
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

  /**
   * Holds a single entry, under the id of the native asset.
   */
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
  async getTransfersPage({ offset }: PageRequest): Promise<TransfersPage> {
    const history = await this.#worker.getHistory();
    // The sends add payments that the engine doesn't list and drop its rows for failed ones, so
    // this has to happen before the page is cut, or offsets would count other rows. It also tells
    // the payment records which payments are mined by now, so reading a page is not without
    // effect.
    return moneroTransfersPage(this.#sends.complete(history.map(moneroTransferOf)), offset);
  }

  validateAddress(address: string): Promise<boolean> {
    return this.#worker.validateAddress(address.trim());
  }

  async submitTransfer(order: TransferOrder): Promise<string> {
    const { amount, assetId, destination } = order;
    ensureMonero(assetId);
    // The order goes in twice: its amount and address are for the engine, and the whole of it
    // gives the terms by which a repeated payment is recognised.
    return payAtOnce(order, this.#clock, () => this.#sends.prepare({ amount, address: destination }, order));
  }

  /**
   * A payment of several transactions is named by the id of its first one.
   */
  whatBecameOf(paysFor: string): PaymentStanding | null {
    return this.#sends.whatBecameOf(paysFor);
  }

  /** The engine chooses the fee. */
  async estimateFeeRates(): Promise<FeeRateEstimates> {
    return new FeeRateEstimates({ slow: 0, normal: 0, fast: 0 });
  }

  /**
   * The fee rate of the order doesn't reach the engine's request, which has only the amount, the
   * address and the sweep.
   */
  async buildRatePricedTransfer(order: RatePricedOrder): Promise<PendingTransaction> {
    const { amount, asset, destination, sweep } = order;
    ensureMonero(asset.id);
    return this.#sends.prepare({ amount, address: destination, sweep }, order);
  }

  protected async release(): Promise<void> {
    // The loop ends first, so that no further poll asks a worker that is closing.
    this.#sync?.close();
    await Promise.all([this.#worker.close(), this.#payments.settled()]);
  }

  /**
   * An offline wallet stays out of this status, since no sync would ever replace it.
   */
  #showConnecting(): void {
    if (this.#sync) {
      this.statuses.emit(ConnectingSyncStatus.instance);
    }
  }
}

/**
 * Both ways to pay call this before anything is built. They are async, so their callers get a
 * rejected promise and not a direct throw.
 */
function ensureMonero(assetId: string): void {
  if (assetId !== nativeAsset(CoinType.monero).id) {
    throw new RangeError(`MoneroFfiWallet cannot send ${assetId}`);
  }
}

/*
 * Runs one Zano wallet from opening or creation to release, handing requests to an engine through
 * a worker. The three ways in, open(), generate() and restore(), pass through #begin, which marks
 * the wallet open; before that, #ensureOpen refuses requests that need it. Payments go through
 * ZanoSends, which shares a sealed record on disk and is called again after a sync, so an unclear
 * payment can be followed up. The sync loop holds the node in use. A pending restore scan blocks
 * balances and history, and also decides how release() ends the wallet.
 */
import { AppConstants } from '#/config/app_constants';
import type { DeviceClock } from '#/platform/clock/device_clock';
import { type ZanoSpendingMethod, zanoSpendingMethods } from '#/platform/engines/zano_calls';
import type { FileSystem } from '#/platform/files/file_system';
import type { AssetBalance } from '../../assets/asset_balance';
import { CoinType } from '../../coins/coin_type';
import { RpcException, WalletClosedException, WalletException } from '../../error/exceptions';
import type { NodeFailover, NodeHealthCheck } from '../../nodes/node_failover';
import { AppLogger } from '../../utils/logger';
import { PhaseTimer } from '../../utils/phase_timer';
import { ZanoSendOptions } from '../chain_send_options';
import { ChainWallet } from '../chain_wallet';
import type { LifecycleWallet, WalletLocation, WalletRestore } from '../lifecycle_wallet';
import type { Node } from '../node';
import { PaymentFile } from '../payments/payment_file';
import type { PaymentStanding } from '../payments/payment_under_way';
import { SealedPaymentFiles } from '../payments/sealed_payment_files';
import type {
  EngineObject,
  IonicSwapTerms,
  PageRequest,
  TransferOrder,
  TransfersPage,
  WalletEngineOps,
  ZanoCompanionOps,
  ZanoSwapOps,
} from '../wallet_capabilities';
import type { WalletKeyMaterial } from '../wallet_key_material';
import { AddressSnapshot } from './address_snapshot';
import { buildRegisterAliasParams } from './alias_request';
import { endWallet } from './end_wallet';
import type { EngineGate } from './engine_gate';
import { buildIonicSwapProposalParams, parseIonicSwapProposalResult } from './ionic_swap_request';
import { parseAddressValidation } from './parse_address_validation';
import { readBalances } from './read_balances';
import { readRestoreInfo } from './read_restore_info';
import { readTransfersPage } from './read_transfers_page';
import { readZanoKeyMaterial } from './read_zano_key_material';
import { RestoreScan } from './restore_scan';
import { buildTransferParams } from './transfer_params';
import { WalletWorker } from './wallet_worker';
import { ZanoRecentTxsFetcher } from './zano_recent_txs_fetcher';
import { ZanoSends } from './zano_sends';
import { ZanoSyncLoop } from './zano_sync_loop';

interface ZanoWalletServices {
  readonly gate: EngineGate;
  readonly files: FileSystem;
  readonly clock: DeviceClock;
  /** The node to begin with. */
  readonly nodeUrl: string;
  readonly nodeFailover: NodeFailover;
  readonly nodeHealthCheck: NodeHealthCheck;
  /** Asked at each read of the history. */
  readonly hidesDust: () => boolean;
}

/** The Zano wallet. The engine keeps the keys, the history and the sync; this side asks, and looks after its node. */
export class ZanoFfiWallet
  extends ChainWallet
  implements LifecycleWallet, WalletEngineOps, ZanoSwapOps, ZanoCompanionOps
{
  readonly coin = CoinType.zano;
  readonly #location: Omit<WalletLocation, 'coin'>;
  /**
   * The node to start with, used in open(); the one in use is asked of the sync loop.
   */
  readonly #nodeUrl: string;
  readonly #hidesDust: () => boolean;
  readonly #worker: WalletWorker;
  readonly #recentTxs = new ZanoRecentTxsFetcher();
  readonly #restoreScan: RestoreScan;
  readonly #sync: ZanoSyncLoop;
  readonly #address: AddressSnapshot;
  readonly #paymentFile: PaymentFile;
  readonly #sends: ZanoSends;
  /**
   * Set in #begin and cleared in release(). It is separate from isClosed, which can already be
   * true while an opening is still running.
   */
  #isOpen = false;
  /** The engine has just written the new wallet's file itself. */
  #isJustStored = false;

  constructor({ path, password }: Omit<WalletLocation, 'coin'>, services: ZanoWalletServices) {
    super();
    this.#location = { path, password };
    this.#nodeUrl = services.nodeUrl;
    this.#hidesDust = services.hidesDust;
    // The address, the sends and the sync loop share this worker, so their engine calls pass the
    // same gate.
    this.#worker = new WalletWorker(services.gate);
    this.#restoreScan = new RestoreScan(services.files, path);
    this.#address = new AddressSnapshot(this.#worker, this.#restoreScan);
    // The payment record is sealed with the wallet's password. The closed state goes in as a
    // function because it changes after this constructor has run.
    const files = new SealedPaymentFiles(services.files, password);
    this.#paymentFile = new PaymentFile(files, path, () => this.isClosed);
    this.#sends = new ZanoSends({
      worker: this.#worker,
      clock: services.clock,
      file: this.#paymentFile,
      onNews: () => this.statuses.tellNews(),
    });
    this.#sync = new ZanoSyncLoop({
      worker: this.#worker,
      life: this,
      restoreScan: this.#restoreScan,
      statuses: this.statuses,
      nodeUrl: services.nodeUrl,
      nodeFailover: services.nodeFailover,
      nodeHealthCheck: services.nodeHealthCheck,
      // Not awaited, so the sync loop doesn't wait while ZanoSends looks after its payments. Their
      // effects can show a little after a sync has ended.
      onSynced: (height) => void this.#sends.follow(height),
    });
  }

  get isOpen(): boolean {
    return this.#isOpen;
  }

  get nodeUrl(): string {
    return this.#sync.nodeUrl;
  }

  override get isRestoreScanActive(): boolean {
    return this.#restoreScan.isPending && this.#isOpen;
  }

  async open(): Promise<void> {
    if (this.#isOpen) {
      return;
    }
    // Before the engine holds the wallet: a failure here must not leave it there.
    await this.#restoreScan.recall();
    await this.#paymentFile.open();
    await this.#worker.open(this.#location);
    await this.#begin();
    // Recorded payments are taken up before the node is connected, so the engine can hold back
    // their coins from the start.
    await this.#sends.resume();
    await this.#address.take();
    AppLogger.i(`ZanoFfiWallet opened (restore scan pending: ${this.#restoreScan.isPending})`);
    // Comes last, so the address is already taken when the node is slow or out of reach.
    await this.#sync.connectToNode(this.#nodeUrl);
  }

  async generate(): Promise<string> {
    this.ensureNotOpen('generate');
    const timer = new PhaseTimer();
    const seed = await this.#worker.generate(this.#location);
    timer.lap('engine');
    await this.#begin();
    // Set after #begin, so a wallet that was closed in the meantime doesn't get the mark.
    this.#isJustStored = true;
    await this.#address.take();
    timer.lap('address');
    AppLogger.i(`perf.generate.zano ${timer.summary()}`);
    return seed;
  }

  /**
   * Like generate(), this connects no node and takes up no earlier payments, in contrast to
   * open().
   */
  async restore({ seed, passphrase }: WalletRestore): Promise<void> {
    this.ensureNotOpen('restore');
    await this.#worker.restore({ ...this.#location, seed, passphrase });
    // Before anything that takes time: if the app ended now, an unfinished history would look complete later.
    await this.#restoreScan.begin();
    await this.#begin();
    await this.#address.take();
    AppLogger.i('ZanoFfiWallet restored; its first scan is pending');
  }

  async store(): Promise<void> {
    this.#ensureOpen();
    // Used up by one call: after generate(), the first store() returns without asking the engine
    // and the second one writes.
    if (this.#isJustStored) {
      this.#isJustStored = false;
      return;
    }
    await this.#worker.store();
    AppLogger.i('ZanoFfiWallet stored');
  }

  async connectToNode({ address }: Node): Promise<void> {
    this.#ensureOpen();
    await this.#sync.connectToNode(address);
  }

  async startSync(): Promise<void> {
    // On a closed wallet this does nothing, so a late call is harmless; a wallet that was never
    // opened throws.
    if (!this.isClosed) {
      this.#ensureOpen();
      // Syncing changes what the wallet holds, so the file written by generate() falls behind and
      // the next store() must reach the engine.
      this.#isJustStored = false;
      await this.#sync.start();
    }
  }

  async rescan(): Promise<void> {
    if (!this.isClosed) {
      this.#ensureOpen();
      this.#isJustStored = false;
      await this.#sync.rescan();
    }
  }

  pauseSync(): Promise<void> {
    return this.#sync.pause();
  }

  resumeSync(): Promise<void> {
    return this.#sync.resume();
  }

  async getAddress(): Promise<string> {
    // An open wallet is enough, so the address can be had while a restore scan is still pending.
    this.#ensureOpen();
    return this.#address.get();
  }

  async getBalances(): Promise<ReadonlyMap<string, AssetBalance>> {
    this.#ensureWalletDataReadable();
    return readBalances(this.#worker);
  }

  /** The size of a page is fixed. */
  async getTransfersPage({ offset }: PageRequest): Promise<TransfersPage> {
    this.#ensureWalletDataReadable();
    const view = { offset, hidesDust: this.#hidesDust };
    // The engine's page is read first and then completed with what ZanoSends knows of its
    // payments. It gets the offset too, as a payment must not turn up again on a later page.
    return this.#sends.complete(await readTransfersPage(this.#worker, this.#recentTxs, view), offset);
  }

  async getKeyMaterial(seedPassword = ''): Promise<WalletKeyMaterial> {
    this.#ensureWalletDataReadable();
    // The restore info is passed as a function, so the reader asks for it itself.
    return readZanoKeyMaterial(this.#worker, seedPassword, () => this.getRestoreInfo(seedPassword));
  }

  async getRestoreInfo(seedPassword: string): Promise<string> {
    // Available during a pending restore scan, unlike getKeyMaterial().
    this.#ensureOpen();
    return readRestoreInfo(this.#worker, this, seedPassword);
  }

  /**
   * The options are split off, so the engine's parameters are built from the order alone. The
   * order goes along as well, which registerAlias() and invokeRaw() don't do.
   */
  async submitTransfer({ options, ...order }: TransferOrder): Promise<string> {
    this.#ensureOpen();
    // Checked before anything is built, so options meant for another coin can't lead to a payment.
    if (!(options instanceof ZanoSendOptions)) {
      throw new TypeError(`Zano transfers require ZanoSendOptions, got ${options.constructor.name}`);
    }
    return this.#sends.pay('transfer', buildTransferParams(order), order);
  }

  /**
   * Has no check for an open wallet, so it can also be asked before open() and after closing.
   */
  whatBecameOf(paysFor: string): PaymentStanding | null {
    return this.#sends.whatBecameOf(paysFor);
  }

  /** An engine that can't tell leaves it to the look of the address. */
  async validateAddress(text: string): Promise<boolean> {
    this.#ensureOpen();
    const address = text.trim();
    try {
      return parseAddressValidation(await this.#worker.invokeRead('validate_address', { address }));
    } catch (error) {
      // Only an RpcException falls back to the pattern. Other errors are thrown on, so that
      // trouble with the engine isn't mistaken for a verdict on the address.
      if (error instanceof RpcException) {
        return AppConstants.addressPatterns.zano.test(address);
      }
      throw error;
    }
  }

  async registerAlias({ address, alias }: { address: string; alias: string }): Promise<string> {
    this.#ensureOpen();
    return this.#sends.pay('register_alias', buildRegisterAliasParams(address, alias));
  }

  async generateIonicSwapProposal(terms: IonicSwapTerms): Promise<string> {
    this.#ensureOpen();
    const params = buildIonicSwapProposalParams(terms);
    // Goes straight to the worker and not through ZanoSends, so a proposal is not treated as a
    // payment here.
    return parseIonicSwapProposalResult(await this.#worker.invoke('ionic_swap_generate_proposal', params));
  }

  async invokeRaw(method: string, params: EngineObject): Promise<EngineObject> {
    this.#ensureOpen();
    // Object.hasOwn keeps inherited names such as toString from counting as spending methods.
    if (!Object.hasOwn(zanoSpendingMethods, method)) {
      return this.#worker.invoke(method, params);
    }
    const spending = method as ZanoSpendingMethod;
    // Spending must go through ZanoSends, or a repeated request could pay twice. The table gives
    // the key under which the id is returned: { tx_hash: id } for transfer, { tx_id: id } for
    // burn_asset.
    return { [zanoSpendingMethods[spending]]: await this.#sends.pay(spending, params) };
  }

  async getRecentTxsRaw(page: { count: number; offset: number }): Promise<EngineObject> {
    this.#ensureWalletDataReadable();
    // Uses the same fetcher as getTransfersPage(), so a fallback to the older request is logged
    // once for both.
    return this.#recentTxs.fetchPage(this.#worker, page);
  }

  async getWalletInfoRaw(): Promise<EngineObject> {
    this.#ensureWalletDataReadable();
    return this.#worker.getWalletInfo();
  }

  protected async release(isForSwitch: boolean): Promise<void> {
    this.#sync.stop();
    try {
      // Must run while #isOpen is still true, as isRestoreScanActive reads it. A switch during an
      // active scan gives 'interrupt'; a plain close, or a switch without a scan, gives 'close'.
      await endWallet(
        this.#worker,
        this.#sync,
        isForSwitch && this.isRestoreScanActive ? 'interrupt' : 'close',
      );
    } finally {
      // Happens even when endWallet() fails. New requests are refused first, and then the payment
      // record is given time to settle.
      this.#isOpen = false;
      await this.#paymentFile.settled();
    }
  }

  #ensureOpen(): void {
    if (!this.#isOpen) {
      throw new WalletException('Wallet operation attempted before open()');
    }
  }

  #ensureWalletDataReadable(): void {
    this.#ensureOpen();
    // Until the scan has ended the history is incomplete, and partial balances would look like
    // final ones.
    if (this.#restoreScan.isPending) {
      throw new WalletException('Wallet balances and activity are unavailable while recovery scans');
    }
  }

  /** The engine holds the wallet now. Nobody else takes it out of there when it was closed in the meantime. */
  async #begin(): Promise<void> {
    if (this.isClosed) {
      await endWallet(this.#worker, this.#sync, 'close');
      // Thrown with #isOpen still false, so the caller among open(), generate() and restore()
      // skips its later steps.
      throw new WalletClosedException('Wallet closed while it was being opened');
    }
    this.#isOpen = true;
  }
}

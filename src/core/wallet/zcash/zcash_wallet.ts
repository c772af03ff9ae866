import type { DeviceClock } from '#/platform/clock/device_clock';
import type { FileSystem } from '#/platform/files/file_system';
import { withTimeLimit } from '#/toolkit/timers';
import { parseZcashAddress } from '../../address/codecs/parse_zcash_address';
import type { AssetBalance } from '../../assets/asset_balance';
import { nativeAsset } from '../../assets/native_asset';
import { generateBip39Mnemonic } from '../../bip39/generate_bip39_mnemonic';
import { mnemonicToRestore } from '../../bip39/mnemonic_to_restore';
import { CoinType } from '../../coins/coin_type';
import { EngineUnresponsiveException, WalletClosedException } from '../../error/exceptions';
import { TransactionException } from '../../error/transaction_errors';
import { KeyFile, type KeyFileLocation } from '../../keystore/key_file';
import type { NodeFailover } from '../../nodes/node_failover';
import { AppLogger } from '../../utils/logger';
import { PhaseTimer } from '../../utils/phase_timer';
import { AccountWallet } from '../account_wallet';
import { ZcashSendOptions } from '../chain_send_options';
import { EngineStoppedException } from '../engine/engine_stopped_exception';
import { FeeRateEstimates } from '../fee_rate_estimates';
import type { LifecycleWallet, WalletRestore } from '../lifecycle_wallet';
import { PaymentFile } from '../payments/payment_file';
import { type PaymentStanding, wishOf } from '../payments/payment_under_way';
import { SealedPaymentFiles } from '../payments/sealed_payment_files';
import { whileWanted } from '../payments/while_wanted';
import type { PendingTransaction } from '../pending_transaction';
import type { PoolMigrationStatus, PoolMigrationStepResult } from '../pool_migration';
import type { PoolName } from '../pool_name';
import type { ReceiveAddressKind } from '../receive_address_kind';
import { SaplingParamsPrerequisite } from '../send_prerequisite';
import { PassLoop } from '../sync/pass_loop';
import { ConnectingSyncStatus, EngineStoppedSyncStatus, SyncingSyncStatus } from '../sync_status';
import type {
  PageRequest,
  PoolBalancesOps,
  PoolMigrationOps,
  RatePricedEngineOps,
  RatePricedOrder,
  ReceiveAddressKindsOps,
  RestoreHeightOps,
  ShieldFundsOps,
  SyncNowOps,
  TransferOrder,
  TransfersPage,
  WalletEngineOps,
} from '../wallet_capabilities';
import { WalletKeyMaterial } from '../wallet_key_material';
import { CatchingUpException } from './catching_up_exception';
import { takeMempoolMessage } from './mempool_events';
import { MempoolFeed } from './mempool_feed';
import { newZcashBirthday } from './new_zcash_birthday';
import { discardZcashDatabase, openZcashSession } from './open_zcash_session';
import type { ZcashCore } from './zcash_core';
import { zcashDerivationFrom, zcashDerivationLabel } from './zcash_derivation';
import { type ZcashKeys, zcashKeyFile, zcashPayloadOf } from './zcash_key_file';
import { ZcashPass, ZcashScanBrokeOff } from './zcash_pass';
import { ZcashReads } from './zcash_reads';
import { ZcashSends } from './zcash_sends';
import type { ZcashSession } from './zcash_session';
import { saplingActivationHeight } from './zcash_sync_rules';
import { zcashAssetId } from './zcash_transfer_from';

const periodMs = 20_000;
const pageSize = 10;
/** How long the end of a scan or a payment is waited for at closing. */
const lastWorkLimitMs = 15_000;
/** Most scans take seconds, and some take hours. */
const scanPatienceMs = 15_000;

export interface ZcashWalletServices {
  readonly core: ZcashCore;
  readonly clock: DeviceClock;
  readonly files: FileSystem;
  /** The node to begin with. */
  readonly nodeUrl: string;
  readonly nodeFailover: NodeFailover;
}

/** A Zcash account: its keys and addresses are made here, its coins are found and spent by an engine. */
export class ZcashWallet
  extends AccountWallet<ZcashSession>
  implements
    LifecycleWallet,
    WalletEngineOps,
    RatePricedEngineOps,
    SyncNowOps,
    RestoreHeightOps,
    ReceiveAddressKindsOps,
    PoolBalancesOps,
    ShieldFundsOps,
    PoolMigrationOps
{
  readonly coin = CoinType.zcash;
  protected readonly sync: PassLoop;
  readonly #file: KeyFileLocation;
  readonly #services: ZcashWalletServices;
  readonly #keyFile: KeyFile<ZcashKeys>;
  readonly #reads: ZcashReads;
  readonly #pass: ZcashPass;
  readonly #feed: MempoolFeed;
  readonly #payments: PaymentFile;
  readonly #sends: ZcashSends;
  #isRestored = false;

  constructor(file: KeyFileLocation, services: ZcashWalletServices) {
    super();
    this.#file = file;
    this.#services = services;
    const { clock, core, files, nodeFailover, nodeUrl } = services;
    this.#keyFile = new KeyFile(files, zcashKeyFile);
    const now = () => new Date(clock.now());
    const session = () => this.account;
    const sessionOrNull = () => this.accountOrNull;
    const onNewRow = () => this.statuses.tellNews();

    this.#reads = new ZcashReads({
      now,
      session,
      payments: () => this.#sends.payments.rows,
      isScanning: () => this.#pass.isRunning,
    });
    const reads = this.#reads;
    this.#pass = new ZcashPass({
      clock,
      reads,
      statuses: this.statuses,
      sync: () => this.sync,
      session: sessionOrNull,
      isRestored: () => this.#isRestored,
      beginAt: (height) => this.#beginAt(height),
      payments: () => this.#sends.payments,
      onTip: (height) => this.#feed.check(height),
    });
    this.sync = new PassLoop({
      coin: this.coin,
      periodMs,
      nodeUrl,
      nodeFailover,
      statuses: this.statuses,
      pass: (isCurrent) => this.#pass.run(isCurrent),
      judge: (error) =>
        error instanceof ZcashScanBrokeOff || error instanceof EngineUnresponsiveException
          ? 'fine'
          : 'doubtful',
      dropConnection: () => this.#pass.cut(),
      onNodeChanged: () => this.#followNode(sessionOrNull()),
    });
    const { sync } = this;
    const onNewTip = () => sync.request();
    this.#feed = new MempoolFeed({
      session: sessionOrNull,
      onMessage: (message) =>
        takeMempoolMessage(message, { reads, session: sessionOrNull, now, onNewTip, onNewRow }),
    });
    const sealedFiles = new SealedPaymentFiles(files, file.password);
    this.#payments = new PaymentFile(sealedFiles, file.path, () => this.isClosed);
    this.#sends = new ZcashSends({
      sync,
      reads,
      session,
      clock,
      file: this.#payments,
      onNewRow,
      saplingParams: core.saplingParams,
    });
  }

  override get isRestoreScanActive(): boolean {
    return !this.hasSyncedThisSession && this.currentSyncStatus instanceof SyncingSyncStatus;
  }

  async generate(): Promise<string> {
    this.ensureNotOpen('generate');
    const { clock, core } = this.#services;
    let mnemonic = '';
    await this.enter(async () => {
      const tip = async (timeout: number) =>
        (await core.serverInfo(this.sync.nodeUrl, { timeout })).blockHeight;
      const [restoreHeight, phrase] = await Promise.all([
        newZcashBirthday(new Date(clock.now()), tip),
        generateBip39Mnemonic(24),
      ]);
      mnemonic = phrase;
      return this.#make({ mnemonic, passphrase: '', derivation: zcashDerivationFrom(null), restoreHeight });
    });
    return mnemonic;
  }

  async restore({ derivation, passphrase, restoreHeight, seed }: WalletRestore): Promise<void> {
    this.ensureNotOpen('restore');
    this.#isRestored = true;
    await this.enter(async () => {
      const mnemonic = await mnemonicToRestore(seed, this.coin.displayName);
      return this.#make({
        mnemonic,
        passphrase,
        derivation: zcashDerivationFrom(derivation),
        restoreHeight: Math.max(restoreHeight ?? 0, saplingActivationHeight),
      });
    });
  }

  override async startSync(): Promise<void> {
    await super.startSync();
    this.#feed.start();
  }

  override async pauseSync(): Promise<void> {
    await super.pauseSync();
    this.#pass.rest();
    this.#feed.stop();
  }

  override async resumeSync(): Promise<void> {
    await super.resumeSync();
    this.#feed.start();
  }

  override async rescan(): Promise<void> {
    void this.account; // Throws unless the wallet is open.
    this.#pass.rescan();
    this.statuses.forgetSynced();
    this.statuses.emit(ConnectingSyncStatus.instance);
    this.sync.restart();
    this.#feed.start();
  }

  async getAddress(): Promise<string> {
    return this.account.unifiedAddress;
  }

  get holdsPracticeCoins(): boolean {
    return this.accountOrNull?.isPractice ?? false;
  }

  async receiveAddresses(): Promise<ReadonlyMap<ReceiveAddressKind, string>> {
    const { unifiedAddress } = this.account;
    const { sapling = null, transparent = null } = parseZcashAddress(unifiedAddress)?.receivers ?? {};
    const addresses = new Map<ReceiveAddressKind, string>([['unified', unifiedAddress]]);
    if (transparent !== null) {
      addresses.set('transparent', transparent);
    }
    if (sapling !== null) {
      addresses.set('sapling', sapling);
    }
    return addresses;
  }

  async restoreHeight(): Promise<number> {
    return this.account.birthday;
  }

  async getBalances(): Promise<ReadonlyMap<string, AssetBalance>> {
    return new Map([[zcashAssetId, await this.#reads.balance()]]);
  }

  poolBalances(): Promise<ReadonlyMap<PoolName, bigint>> {
    return this.#reads.poolBalances();
  }

  unshieldedBalance(): Promise<bigint> {
    return this.#reads.shieldableBalance();
  }

  migrationStatus(): Promise<PoolMigrationStatus> {
    return this.#reads.migration();
  }

  /** The size of a page is fixed. */
  async getTransfersPage({ offset }: PageRequest): Promise<TransfersPage> {
    const transfers = await this.#reads.transfers();
    this.#sends.payments.onListed(new Set(this.#reads.knownTransfers.map(({ txId }) => txId)));
    const end = offset + pageSize;
    return { transfers: transfers.slice(offset, end), hasOlder: end < transfers.length };
  }

  async getKeyMaterial(): Promise<WalletKeyMaterial> {
    const keys = await this.#keyFile.read(this.#file);
    return new WalletKeyMaterial({
      seed: keys.mnemonic,
      passphrase: keys.passphrase,
      secretViewKey: await this.#viewingKey(),
      viewKeyKind: 'unifiedFullViewingKey',
      derivation: zcashDerivationLabel(keys.derivation),
      restoreHeight: keys.restoreHeight,
    });
  }

  async getRestoreInfo(): Promise<string> {
    return (await this.#keyFile.read(this.#file)).mnemonic;
  }

  async validateAddress(address: string): Promise<boolean> {
    return parseZcashAddress(address.trim()) !== null;
  }

  /** The fee follows from the plan. */
  async estimateFeeRates(): Promise<FeeRateEstimates> {
    return new FeeRateEstimates({ slow: 0, normal: 0, fast: 0 });
  }

  async buildRatePricedTransfer(order: RatePricedOrder): Promise<PendingTransaction> {
    const { amount, asset, comment = '', destination, options, sweep = false } = order;
    ensureOwn(asset.id);
    // All there is, unless somebody was asked and wants to keep the payment private.
    const includesTransparent = options instanceof ZcashSendOptions ? options.includeTransparentFunds : sweep;
    const staged = { amount, destination, memo: comment, includesTransparent, sweep };
    return this.#sends.stage(staged, wishOf(order));
  }

  async submitTransfer(transfer: TransferOrder): Promise<string> {
    const { amount, assetId, comment, destination, options } = transfer;
    if (assetId !== '') {
      ensureOwn(assetId);
    }
    const includesTransparent = options instanceof ZcashSendOptions && options.includeTransparentFunds;
    const order = { amount, destination, memo: comment, includesTransparent, sweep: false };
    const requireWanted = whileWanted(transfer, this.#services.clock);
    await this.#refuseDuringScan();
    const asset = nativeAsset(this.coin);
    const staged = await this.#sends.stage(order, wishOf({ ...transfer, asset }));
    try {
      if (staged.prerequisite) {
        throw new TransactionException(SaplingParamsPrerequisite.refusal);
      }
      requireWanted();
      return await staged.commit();
    } catch (error) {
      await staged.discard();
      throw error;
    }
  }

  whatBecameOf(paysFor: string): PaymentStanding | null {
    return this.#sends.payments.whatBecameOf(paysFor);
  }

  stageShield(): Promise<PendingTransaction> {
    return this.#sends.stageShield();
  }

  runMigrationStep(): Promise<PoolMigrationStepResult> {
    return this.#sends.runMigrationStep();
  }

  protected async openAccount(): Promise<ZcashSession> {
    const keys = await this.#keyFile.read(this.#file);
    await this.#payments.open();
    const session = await this.#read(await this.#bind(keys));
    if (keys.address !== session.unifiedAddress) {
      try {
        await this.#write(keys, session);
      } catch (error) {
        await session.close(); // Nobody else would, and the next opening would find its files in use.
        throw error;
      }
    }
    return session;
  }

  protected override async closeAccount(session: ZcashSession): Promise<void> {
    const timer = new PhaseTimer();
    const isScanning = this.#pass.isRunning;
    await withTimeLimit(this.sync.whenIdle(), lastWorkLimitMs, () => {});
    timer.lap('scan');
    await Promise.all([session.close(), this.#payments.settled()]);
    timer.lap('db');
    AppLogger.i(`perf.close.zcash ${timer.summary()} scanning=${isScanning}`);
  }

  protected override release(): Promise<void> {
    this.#pass.rest();
    this.#feed.stop();
    return super.release();
  }

  /** Writes the wallet's files. Until now, nobody has seen its phrase or its address. */
  async #make(keys: Omit<ZcashKeys, 'address'>): Promise<ZcashSession> {
    const { files } = this.#services;
    const { path } = this.#file;
    this.#ensureWanted();
    // What an earlier wallet has left there began at another height.
    await discardZcashDatabase(files, path);
    const session = await this.#read(await this.#bind({ ...keys, address: '' }));
    try {
      this.#ensureWanted();
      await this.#write(keys, session);
      return session;
    } catch (error) {
      await session.close();
      await discardZcashDatabase(files, path);
      throw error;
    }
  }

  #write(keys: Omit<ZcashKeys, 'address'>, { birthday, unifiedAddress }: ZcashSession): Promise<void> {
    const payload = zcashPayloadOf({ ...keys, restoreHeight: birthday, address: unifiedAddress });
    return this.#keyFile.write(this.#file, payload);
  }

  /** Whoever closed a wallet while it was made has deleted its files. */
  #ensureWanted(): void {
    if (this.isClosed) {
      throw new WalletClosedException('Zcash wallet closed');
    }
  }

  async #bind(keys: ZcashKeys): Promise<ZcashSession> {
    const { core, files } = this.#services;
    const serverUrl = this.sync.nodeUrl;
    const session = await openZcashSession({ core, files, file: this.#file, serverUrl }, keys);
    void session.lost.then(() => {
      this.sync.close();
      this.#pass.rest();
      this.#feed.stop();
      this.statuses.emit(new EngineStoppedSyncStatus(new EngineStoppedException().message));
    });
    return session;
  }

  async #read(session: ZcashSession): Promise<ZcashSession> {
    this.#reads.tipHeight = (await session.scannedHeight().catch(() => null)) ?? 0;
    await this.#reads.refresh(session);
    return session;
  }

  /** The engine's account keeps the height at which it began, so it is made anew. What was read before shows until then. */
  async #beginAt(restoreHeight: number): Promise<ZcashSession> {
    const keys = { ...(await this.#keyFile.read(this.#file)), restoreHeight };
    await this.#keyFile.write(this.#file, zcashPayloadOf(keys));
    await this.account.close();
    await discardZcashDatabase(this.#services.files, this.#file.path);
    const session = await this.#bind(keys);
    if (this.isClosed) {
      await session.close();
    }
    this.#ensureWanted();
    this.goOnWith(session);
    return session;
  }

  /** Who pays in one step is shown nothing of a scan, and would wait for its end. */
  async #refuseDuringScan(): Promise<void> {
    await withTimeLimit(this.sync.nextEnd(), scanPatienceMs, () => {});
    if (this.currentSyncStatus instanceof SyncingSyncStatus) {
      throw new CatchingUpException('The wallet is behind the chain');
    }
  }

  #followNode(session: ZcashSession | null): void {
    if (session) {
      // Its next calls, those of the mempool's watch among them, come after this one.
      session
        .bindServer(this.sync.nodeUrl)
        .catch((error) => AppLogger.w(`Zcash: the engine did not take its new server: ${error}`));
      this.#feed.reopen();
    }
  }

  async #viewingKey(): Promise<string> {
    const session = this.accountOrNull;
    if (!session) {
      return '';
    }
    return session.viewingKey().catch((error) => {
      AppLogger.w(`Zcash: viewing key unavailable for the key reveal: ${error}`);
      return '';
    });
  }
}

function ensureOwn(assetId: string): void {
  if (assetId !== zcashAssetId) {
    throw new RangeError(`ZcashWallet cannot send ${assetId}`);
  }
}

import { chainCapabilities } from '#/config/chain_capabilities';
import { ValueNotifier } from '#/toolkit/change_notifier';
import { BroadcastStream } from '#/toolkit/stream';
import { AssetBalance } from '../../assets/asset_balance';
import { nativeAsset } from '../../assets/native_asset';
import type { CoinType } from '../../coins/coin_type';
import { EngineBusyException, WalletClosedException, WalletException } from '../../error/exceptions';
import { BroadcastUncertainException, InsufficientFundsException } from '../../error/transaction_errors';
import { BuiltTransaction } from '../built_transaction';
import { type CapabilityName, capabilityMarks } from '../capability_of';
import { type ChainSendOptions, SolanaPaySendOptions, ZcashSendOptions } from '../chain_send_options';
import { FeeRateEstimates } from '../fee_rate_estimates';
import type { LifecycleWallet, WalletRestore } from '../lifecycle_wallet';
import type { Node } from '../node';
import type { PaymentStanding } from '../payments/payment_under_way';
import type { PendingTransaction } from '../pending_transaction';
import { PoolMigrationStatus, type PoolMigrationStepResult } from '../pool_migration';
import type { PoolName } from '../pool_name';
import type { ReceiveAddressKind } from '../receive_address_kind';
import type { SendPrerequisite } from '../send_prerequisite';
import { SendTerms } from '../send_terms';
import { type StakeValidator, StakingSnapshot } from '../staking_snapshot';
import {
  ConnectingSyncStatus,
  NotConnectedSyncStatus,
  SyncedSyncStatus,
  type SyncStatus,
} from '../sync_status';
import { notAToken, type TokenContractInfo } from '../token_contract_info';
import type {
  EngineObject,
  IonicSwapTerms,
  PageRequest,
  PoolBalancesOps,
  PoolMigrationOps,
  RatePricedEngineOps,
  RatePricedOrder,
  ReceiveAddressKindsOps,
  RestoreHeightOps,
  ShieldFundsOps,
  StakeOrder,
  StakingOps,
  SyncNowOps,
  TokenDirectoryOps,
  TransferOrder,
  TransfersPage,
  WalletEngineOps,
  ZanoCompanionOps,
  ZanoSwapOps,
} from '../wallet_capabilities';
import { WalletKeyMaterial } from '../wallet_key_material';
import type { WalletTransfer } from '../wallet_transfer';
import { capabilitiesByCoin } from './capabilities_by_coin';
import { ScriptedCalls } from './scripted_calls';

type AllCapabilities = WalletEngineOps &
  RatePricedEngineOps &
  TokenDirectoryOps &
  SyncNowOps &
  RestoreHeightOps &
  ZanoSwapOps &
  ZanoCompanionOps &
  StakingOps &
  ReceiveAddressKindsOps &
  PoolBalancesOps &
  ShieldFundsOps &
  PoolMigrationOps;
type Operations<T> = {
  [Key in keyof T]: T[Key] extends (...values: never[]) => Promise<unknown> ? Key : never;
}[keyof T];

/** Every operation of a wallet, and the two of the transactions that it builds. */
export type WalletCall = Operations<LifecycleWallet & AllCapabilities> | Operations<PendingTransaction>;

const openingCalls: readonly WalletCall[] = ['open', 'generate', 'restore'];
const busyCalls: readonly WalletCall[] = [...openingCalls, 'startSync'];

/**
 * A wallet without a chain. It can do what the wallet of its coin can, answers from its fields, which tests set, and
 * keeps the contract's rules: nothing works before it is opened or after it is closed.
 *
 *     const wallet = FakeLifecycleWallet.opened(CoinType.monero);
 *     wallet.setBalance(5n * 10n ** 12n);
 *     wallet.emit(SyncedSyncStatus.instance);
 *
 *     wallet.failNext('submitTransfer', new NetworkException('no route'));
 *     const closing = wallet.holdNext('close'); // closing.resolve()
 *     wallet.delayEach('getBalances', 3000); // with fake timers
 *     wallet.isEngineBusy = true;
 *
 *     expect(wallet.calls).toContainEqual(['commit', 'pending-1']);
 *
 * For an answer of another kind: `vi.spyOn(wallet, 'getAddress').mockResolvedValueOnce('')`.
 */
export class FakeLifecycleWallet
  extends ScriptedCalls<WalletCall>
  implements LifecycleWallet, AllCapabilities
{
  /** As if it had been opened before the test began. */
  static opened(coin: CoinType): FakeLifecycleWallet {
    const wallet = new FakeLifecycleWallet(coin);
    wallet.#isOpen = true;
    return wallet;
  }

  readonly coin: CoinType;
  readonly syncStatus = new BroadcastStream<SyncStatus>();
  currentSyncStatus: SyncStatus = NotConnectedSyncStatus.instance;
  readonly isNodeInDoubt = new ValueNotifier(false);
  hasSyncedThisSession = false;
  isRestoreScanActive = false;
  isAccountActivated: boolean | null = null;
  isClosed = false;
  #isOpen = false;

  /** Opening, creating, restoring and starting the sync fail with an `EngineBusyException`. */
  isEngineBusy = false;

  address: string;
  balances = new Map<string, AssetBalance>();
  /** Newest first. */
  transfers: WalletTransfer[] = [];
  /** What became of the payments for bills, swaps and sales. */
  standings = new Map<string, PaymentStanding>();
  keyMaterial = new WalletKeyMaterial({ seed: 'fake seed phrase' });
  /** The height that `restoreHeight` gives. */
  scanStart = 0;
  node: Node | null = null;
  nodeUrl: string | null = null;

  fee = 1000n;
  feeCeiling: bigint | null = null;
  sendTerms = SendTerms.none;
  /** Lacks until somebody fulfils it. */
  prerequisite: SendPrerequisite | null = null;
  feeRates = new FeeRateEstimates({ slow: 1, normal: 2, fast: 3 });
  invalidAddresses = new Set(['', 'invalid']);
  tokens = new Map<string, TokenContractInfo>();
  engineReplies = new Map<string, EngineObject>();
  addressesByKind = new Map<ReceiveAddressKind, string>();
  pools = new Map<PoolName, bigint>();
  migration = PoolMigrationStatus.none;
  migrationStep: PoolMigrationStepResult = { kind: 'nothingToDo', amount: null };
  stakes = new StakingSnapshot({ positions: [], minimum: null, readAt: null, epochEndsAt: null });
  validators: StakeValidator[] = [];

  #lastTransaction = 0;

  constructor(coin: CoinType) {
    super();
    this.coin = coin;
    this.address = `${coin.name}-address`;
    this.setBalance(0n);
    for (const [name, mark] of Object.entries(capabilityMarks)) {
      if (!capabilitiesByCoin[coin.name].includes(name as CapabilityName)) {
        Object.defineProperty(this, mark, { value: undefined });
      }
    }
  }

  /** All of it unlocked unless said otherwise. */
  setBalance(total: bigint, asset = nativeAsset(this.coin), unlocked = total): void {
    this.balances.set(asset.id, new AssetBalance({ asset, total, unlocked }));
  }

  emit(status: SyncStatus): void {
    this.currentSyncStatus = status;
    if (status instanceof SyncedSyncStatus) {
      this.hasSyncedThisSession = true;
      this.isRestoreScanActive = false;
    }
    this.syncStatus.emit(status);
  }

  async open(): Promise<void> {
    await this.#run('open');
    this.#isOpen = true;
  }

  async generate(): Promise<string> {
    await this.#run('generate');
    this.#isOpen = true;
    return this.keyMaterial.seed;
  }

  async restore(restore: WalletRestore): Promise<void> {
    await this.#run('restore', restore);
    const { seed, passphrase, restoreHeight } = restore;
    this.keyMaterial = new WalletKeyMaterial({ seed, passphrase, restoreHeight });
    this.isRestoreScanActive = chainCapabilities[this.coin.name].restoreScans;
    this.#isOpen = true;
  }

  store(): Promise<void> {
    return this.#run('store');
  }

  close(): Promise<void> {
    return this.#close('close');
  }

  closeForSwitch(): Promise<void> {
    return this.#close('closeForSwitch');
  }

  async connectToNode(node: Node): Promise<void> {
    this.#requireReady('connectToNode');
    this.nodeUrl = node.address;
    this.emit(ConnectingSyncStatus.instance);
    await this.play('connectToNode', node);
    this.node = node;
  }

  startSync(): Promise<void> {
    return this.#run('startSync');
  }

  pauseSync(): Promise<void> {
    return this.#run('pauseSync');
  }

  resumeSync(): Promise<void> {
    return this.#run('resumeSync');
  }

  async rescan(): Promise<void> {
    await this.#run('rescan');
    this.hasSyncedThisSession = false;
  }

  async getAddress(): Promise<string> {
    await this.#run('getAddress');
    return this.address;
  }

  async getBalances(): Promise<ReadonlyMap<string, AssetBalance>> {
    await this.#run('getBalances');
    return new Map(this.balances);
  }

  async getKeyMaterial(...seedPassword: [string?]): Promise<WalletKeyMaterial> {
    await this.#run('getKeyMaterial', ...seedPassword);
    return this.keyMaterial;
  }

  async getRestoreInfo(seedPassword: string): Promise<string> {
    await this.#run('getRestoreInfo', seedPassword);
    return this.keyMaterial.seed;
  }

  async getTransfersPage(page: PageRequest): Promise<TransfersPage> {
    await this.#run('getTransfersPage', page);
    const end = page.offset + page.limit;
    return { transfers: this.transfers.slice(page.offset, end), hasOlder: end < this.transfers.length };
  }

  submitTransfer(order: TransferOrder): Promise<string> {
    return this.#pay(order.paysFor, () => this.#run('submitTransfer', order));
  }

  whatBecameOf(paysFor: string): PaymentStanding | null {
    return this.standings.get(paysFor) ?? null;
  }

  async validateAddress(address: string): Promise<boolean> {
    await this.#run('validateAddress', address);
    return !this.invalidAddresses.has(address.trim());
  }

  async estimateFeeRates(): Promise<FeeRateEstimates> {
    await this.#run('estimateFeeRates');
    return this.feeRates;
  }

  async buildRatePricedTransfer(order: RatePricedOrder): Promise<PendingTransaction> {
    await this.#run('buildRatePricedTransfer', order);
    const { amount, asset, options, paysFor, sweep = false } = order;
    const feeOfSweep = asset.id === nativeAsset(this.coin).id ? this.fee : 0n;
    const unlocked = this.balances.get(asset.id)?.unlocked ?? 0n;
    return this.#stage(sweep ? unlocked - feeOfSweep : amount, { options, paysFor });
  }

  async describeTokenContract(address: string): Promise<TokenContractInfo> {
    await this.#run('describeTokenContract', address);
    return this.tokens.get(address) ?? notAToken;
  }

  async syncNow(): Promise<void> {
    await this.#run('syncNow');
    this.emit(SyncedSyncStatus.instance);
  }

  async restoreHeight(): Promise<number> {
    await this.#run('restoreHeight');
    return this.scanStart;
  }

  async registerAlias(registration: { address: string; alias: string }): Promise<string> {
    await this.#run('registerAlias', registration);
    return this.#nextId('tx');
  }

  async generateIonicSwapProposal(terms: IonicSwapTerms): Promise<string> {
    await this.#run('generateIonicSwapProposal', terms);
    return 'c0ffee';
  }

  async invokeRaw(method: string, params: EngineObject): Promise<EngineObject> {
    await this.#run('invokeRaw', method, params);
    return this.engineReplies.get(method) ?? {};
  }

  async getRecentTxsRaw(page: { count: number; offset: number }): Promise<EngineObject> {
    await this.#run('getRecentTxsRaw', page);
    return this.engineReplies.get('getRecentTxsRaw') ?? {};
  }

  async getWalletInfoRaw(): Promise<EngineObject> {
    await this.#run('getWalletInfoRaw');
    return this.engineReplies.get('getWalletInfoRaw') ?? {};
  }

  async stakingSnapshot(...options: [{ refresh?: boolean }?]): Promise<StakingSnapshot> {
    await this.#run('stakingSnapshot', ...options);
    return this.stakes;
  }

  async stakeValidators(): Promise<readonly StakeValidator[]> {
    await this.#run('stakeValidators');
    return this.validators;
  }

  async stakedBalance(): Promise<bigint> {
    await this.#run('stakedBalance');
    return this.stakes.staked;
  }

  async buildStake(order: StakeOrder): Promise<PendingTransaction> {
    await this.#run('buildStake', order);
    const unlocked = this.balances.get(nativeAsset(this.coin).id)?.unlocked ?? 0n;
    return this.#stage(order.max ? unlocked - this.fee : order.amount);
  }

  async buildUnstake(stakeAccount: string): Promise<PendingTransaction> {
    await this.#run('buildUnstake', stakeAccount);
    return this.#stage(0n);
  }

  async buildWithdraw(stakeAccount: string): Promise<PendingTransaction> {
    await this.#run('buildWithdraw', stakeAccount);
    const position = this.stakes.positions.find(({ address }) => address === stakeAccount);
    return this.#stage(position?.lamports ?? 0n);
  }

  readonly holdsPracticeCoins = false;

  async receiveAddresses(): Promise<ReadonlyMap<ReceiveAddressKind, string>> {
    await this.#run('receiveAddresses');
    return new Map([['unified', this.address], ...this.addressesByKind]);
  }

  async poolBalances(): Promise<ReadonlyMap<PoolName, bigint>> {
    await this.#run('poolBalances');
    return new Map(this.pools);
  }

  async unshieldedBalance(): Promise<bigint> {
    await this.#run('unshieldedBalance');
    return this.pools.get('transparent') ?? 0n;
  }

  async stageShield(): Promise<PendingTransaction> {
    await this.#run('stageShield');
    const funds = this.pools.get('transparent') ?? 0n;
    if (funds === 0n) {
      throw new InsufficientFundsException('Nothing to shield');
    }
    return this.#stage(funds - this.fee);
  }

  async migrationStatus(): Promise<PoolMigrationStatus> {
    await this.#run('migrationStatus');
    return this.migration;
  }

  async runMigrationStep(): Promise<PoolMigrationStepResult> {
    await this.#run('runMigrationStep');
    return this.migrationStep;
  }

  async #run(name: WalletCall, ...values: readonly unknown[]): Promise<void> {
    this.#requireReady(name);
    await this.play(name, ...values);
  }

  #requireReady(name: WalletCall): void {
    if (this.isClosed) {
      throw new WalletClosedException(`${name}() called on a closed wallet`);
    }
    const opens = openingCalls.includes(name);
    if (opens && name !== 'open' && this.#isOpen) {
      throw new WalletException(`${name}() called on an already-open wallet`);
    }
    if (!opens && !this.#isOpen) {
      throw new WalletException(`${name}() called before open()`);
    }
    if (this.isEngineBusy && busyCalls.includes(name)) {
      throw new EngineBusyException('The wallet engine is still busy with the previous wallet');
    }
  }

  async #close(name: 'close' | 'closeForSwitch'): Promise<void> {
    this.isClosed = true;
    try {
      await this.play(name);
    } finally {
      this.syncStatus.close();
    }
  }

  /** It is leaving until the call has ended. What is refused leaves no trace. */
  async #pay(paysFor: string | undefined, call: () => Promise<void>): Promise<string> {
    const before = new Map(this.standings);
    const note = (standing: PaymentStanding) => void (paysFor && this.standings.set(paysFor, standing));
    note({ kind: 'leaving', txId: '' });
    try {
      await call();
    } catch (error) {
      if (error instanceof BroadcastUncertainException) {
        note({ kind: 'leaving', txId: error.txId ?? '' });
      } else {
        this.standings = before;
      }
      throw error;
    }
    const txId = this.#nextId('tx');
    note({ kind: 'sent', txId });
    return txId;
  }

  #stage(
    amount: bigint,
    { options, paysFor }: { readonly options?: ChainSendOptions; readonly paysFor?: string } = {},
  ): PendingTransaction {
    const id = this.#nextId('pending');
    const { fee, feeCeiling, sendTerms } = this;
    const memo = options instanceof SolanaPaySendOptions ? options.memo : sendTerms.memo;
    const spendsTransparent = options instanceof ZcashSendOptions && options.includeTransparentFunds;
    const shown = {
      id,
      amount,
      fee,
      feeCeiling,
      sendTerms: sendTerms.copyWith({ memo }),
      sourcePools: [...this.pools]
        .filter(([name, funds]) => funds > 0n && (name !== 'transparent' || spendsTransparent))
        .map(([name]) => name)
        .sort(),
    };
    return new FakePendingTransaction(shown, {
      send: () => this.#pay(paysFor, () => this.#run('commit', id)),
      release: () => this.play('discard', id),
      prerequisite: () => this.prerequisite,
      fulfilPrerequisite: async () => {
        await this.#run('fulfilPrerequisite', id);
        this.prerequisite = null;
      },
    });
  }

  #nextId(kind: 'tx' | 'pending'): string {
    this.#lastTransaction += 1;
    return `${kind}-${this.#lastTransaction}`;
  }
}

type Shown = Pick<PendingTransaction, 'id' | 'amount' | 'fee' | 'feeCeiling' | 'sendTerms' | 'sourcePools'>;

interface Deeds {
  readonly send: () => Promise<string>;
  readonly release: () => Promise<void>;
  readonly prerequisite: () => SendPrerequisite | null;
  readonly fulfilPrerequisite: () => Promise<void>;
}

class FakePendingTransaction extends BuiltTransaction {
  declare readonly id: string;
  declare readonly amount: bigint;
  declare readonly fee: bigint;
  readonly #deeds: Deeds;

  constructor(shown: Shown, deeds: Deeds) {
    super();
    Object.assign(this, shown);
    this.#deeds = deeds;
  }

  override get prerequisite(): SendPrerequisite | null {
    return this.#deeds.prerequisite();
  }

  override fulfilPrerequisite(): Promise<void> {
    return this.#deeds.fulfilPrerequisite();
  }

  protected send(): Promise<string> {
    return this.#deeds.send();
  }

  protected override release(): Promise<void> {
    return this.#deeds.release();
  }
}

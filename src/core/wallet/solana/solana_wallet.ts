import type { WebSockets } from '#/platform/web_sockets/web_sockets';
import { isValidSolanaAddress } from '../../address/codecs/is_valid_solana_address';
import type { AssetBalance } from '../../assets/asset_balance';
import type { Bip39Phrase } from '../../bip39/bip32_private_key';
import { generateBip39Mnemonic } from '../../bip39/generate_bip39_mnemonic';
import { mnemonicToRestore } from '../../bip39/mnemonic_to_restore';
import { CoinType } from '../../coins/coin_type';
import { NetworkException, WalletClosedException, WalletException } from '../../error/exceptions';
import { TransactionException } from '../../error/transaction_errors';
import { isWalletSecretPassword } from '../../keystore/is_wallet_secret_password';
import { KeyFile, type KeyFileLocation } from '../../keystore/key_file';
import type { WalletKeys } from '../../keystore/wallet_keys';
import { AppLogger } from '../../utils/logger';
import { AccountWallet } from '../account_wallet';
import { deriveAccount } from '../accounts/derive_account';
import type { PathPhrase } from '../accounts/path_key_file';
import type { FeeRateEstimates } from '../fee_rate_estimates';
import type { LifecycleWallet, WalletDerivation, WalletRestore } from '../lifecycle_wallet';
import { payAtOnce } from '../payments/pay_at_once';
import { orderOf, type PaymentStanding, wishOf } from '../payments/payment_under_way';
import type { StakeValidator, StakingSnapshot } from '../staking_snapshot';
import { notReadYet } from '../sync/not_read_yet';
import { PassLoop } from '../sync/pass_loop';
import { SyncedSyncStatus } from '../sync_status';
import type { TokenContractInfo } from '../token_contract_info';
import type { TokenWalletServices } from '../token_wallet_services';
import type {
  PageRequest,
  RatePricedEngineOps,
  StakeOrder,
  StakingOps,
  SyncNowOps,
  TokenDirectoryOps,
  TransferOrder,
  TransfersPage,
  WalletEngineOps,
} from '../wallet_capabilities';
import { WalletKeyMaterial } from '../wallet_key_material';
import { SolanaDappReads, type SolanaDappTrial } from './dapp/solana_dapp_reads';
import { type SolanaDappReview, SolanaDappSends } from './dapp/solana_dapp_sends';
import { findSolanaPath } from './find_solana_path';
import { SolanaActivity } from './history/solana_activity';
import { solanaKeyFile } from './keys/solana_key_file';
import type { SolanaAccountPhrase } from './keys/solana_keys';
import { solanaAddressOfJob } from './keys/solana_keys_job';
import { SolanaPath } from './keys/solana_path';
import { SolanaNode } from './rpc/solana_node';
import { SolanaRentMinimum } from './rpc/solana_rent_minimum';
import { SolanaWrongNetworkException } from './rpc/solana_rpc';
import { SolanaRpcClient } from './rpc/solana_rpc_client';
import { SolanaSideChannel } from './rpc/solana_side_channel';
import { estimateSolanaFeeRates } from './sends/solana_fees';
import { type SolanaPayments, solanaPayments } from './sends/solana_payments';
import { SolanaPendingTransaction } from './sends/solana_pending_transaction';
import { sol } from './sends/solana_send_refusals';
import { SolanaSends } from './sends/solana_sends';
import { SolanaSigner } from './sends/solana_signer';
import { type SolanaTransferOrder, stageSolanaTransfer } from './sends/stage_solana_transfer';
import type { StagedSolanaSend } from './sends/staged_solana_send';
import type { SolanaAccess } from './solana_access';
import { solanaBalances } from './solana_balances';
import { SolanaDerivedAddresses } from './solana_derived_addresses';
import { solanaMintOf } from './solana_mint_of';
import { SolanaPass } from './solana_pass';
import { inWordsForStakes } from './stakes/in_words_for_stakes';
import { SolanaStakes } from './stakes/solana_stakes';
import { stageStake } from './stakes/stage_stake';
import { stageUnstake, stageWithdraw } from './stakes/stage_stake_change';
import { SolanaState } from './state/solana_state';
import { SolanaStateStore } from './state/solana_state_store';
import { describeSolanaToken } from './tokens/describe_solana_token';
import { UnlistedTokenNames } from './tokens/unlisted_token_names';
import { SolanaWebSocketWatch } from './watch/solana_account_watch';
import { SolanaLiveUpdates } from './watch/solana_live_updates';
import type { SolanaLookupTables } from './wire/solana_message';

const periodMs = 30_000;

export interface SolanaWalletServices extends TokenWalletServices {
  readonly webSockets: WebSockets;
  readonly heliusApiKey: string;
  /** Empty: there is no proxy. */
  readonly proxyRpcUrl: string;
}

/** A Solana wallet: one account with its token accounts. Its key is read from its file for each signature. */
export class SolanaWallet
  extends AccountWallet<SolanaState>
  implements LifecycleWallet, WalletEngineOps, RatePricedEngineOps, TokenDirectoryOps, SyncNowOps, StakingOps
{
  readonly coin = CoinType.solana;
  protected readonly sync: PassLoop;
  readonly #file: KeyFileLocation;
  readonly #services: SolanaWalletServices;
  readonly #keyFile: KeyFile<SolanaAccountPhrase & WalletKeys>;
  readonly #store: SolanaStateStore;
  readonly #sideChannel: SolanaSideChannel;
  readonly #access: SolanaAccess;
  readonly #signer: SolanaSigner;
  readonly #payments: SolanaPayments;
  readonly #sends: SolanaSends;
  readonly #dappReads: SolanaDappReads;
  readonly #dappSends: SolanaDappSends;
  readonly #activity: SolanaActivity;
  readonly #stakes: SolanaStakes;
  readonly #pass: SolanaPass;
  readonly #liveUpdates: SolanaLiveUpdates;
  #node: SolanaNode | null = null;

  constructor(file: KeyFileLocation, services: SolanaWalletServices) {
    super();
    this.#file = file;
    this.#services = services;
    const { clock, files, heliusApiKey, jobs, nodeFailover, nodeUrl, webSockets } = services;
    this.#keyFile = new KeyFile(files, solanaKeyFile);
    this.#store = new SolanaStateStore(files, file.path);
    this.#sideChannel = new SolanaSideChannel(services);
    this.sync = new PassLoop({
      coin: this.coin,
      periodMs,
      nodeUrl,
      nodeFailover,
      statuses: this.statuses,
      pass: (isCurrent) => this.#runPass(isCurrent),
      judge: (error) => (error instanceof SolanaWrongNetworkException ? 'wrong' : 'doubtful'),
      dropConnection: () => {
        this.#node = null;
      },
      onNodeChanged: () => this.#liveUpdates.restart(),
    });
    const access = this.#createAccess();
    this.#access = access;
    const onNews = () => this.statuses.tellNews();
    const stakes = new SolanaStakes({ access, clock, onNews });
    this.#stakes = stakes;
    const payments = solanaPayments({
      access,
      clock,
      onNews,
      onSettled: (send) => {
        stakes.noteSettled(send);
        this.#activity.expire();
        this.sync.request();
      },
    });
    this.#payments = payments;
    this.#signer = new SolanaSigner({ access, jobs, readPhrase: () => this.#keyFile.read(file) });
    const sending = { access, clock, payments, signer: this.#signer };
    this.#sends = new SolanaSends(sending);
    this.#dappReads = new SolanaDappReads(access);
    this.#dappSends = new SolanaDappSends(sending);
    const names = new UnlistedTokenNames(access, services.onTokenFound);
    this.#activity = new SolanaActivity({ ...services, access, payments, names });
    this.#pass = new SolanaPass({ access, activity: this.#activity, payments, stakes });
    this.#liveUpdates = new SolanaLiveUpdates({
      connect: SolanaWebSocketWatch.withApiKey(webSockets, heliusApiKey),
      nodeUrl: () => this.sync.nodeUrl,
      addresses: () => this.#pass.accounts(),
      onChange: () => this.sync.requestSoon(),
    });
  }

  override get isAccountActivated(): boolean | null {
    return this.#pass.isAccountActivated;
  }

  async generate(): Promise<string> {
    this.ensureNotOpen('generate');
    const mnemonic = await generateBip39Mnemonic();
    await this.enter(async () => {
      const state = await this.#make({ mnemonic, passphrase: '', path: 'standard' }, true);
      this.#pass.noteNewAccount();
      return state;
    });
    return mnemonic;
  }

  async restore({ derivation, passphrase, seed }: WalletRestore): Promise<void> {
    this.ensureNotOpen('restore');
    await this.enter(async () => {
      const mnemonic = await mnemonicToRestore(seed, 'Solana');
      const path = chosenPath(derivation) ?? (await this.#findPath({ mnemonic, passphrase }));
      const phrase = { mnemonic, passphrase, path: path ?? 'standard', isPresumed: path === null };
      return this.#make(phrase, false);
    });
  }

  override async startSync(): Promise<void> {
    await super.startSync();
    this.#followLive();
  }

  override async resumeSync(): Promise<void> {
    await super.resumeSync();
    this.#followLive();
  }

  override async pauseSync(): Promise<void> {
    await super.pauseSync();
    this.#liveUpdates.stop();
  }

  override async rescan(): Promise<void> {
    this.#activity.expire();
    await super.rescan();
  }

  override async syncNow(): Promise<void> {
    this.#activity.expire();
    this.#pass.searchTokens();
    this.#stakes.expire();
    await super.syncNow();
    await this.#stakes.whenIdle();
  }

  override store(): Promise<void> {
    return this.#access.save();
  }

  async getAddress(): Promise<string> {
    return this.account.address;
  }

  async getBalances(): Promise<ReadonlyMap<string, AssetBalance>> {
    if (this.isAccountUnknown || this.account.lamports === null) {
      await this.sync.nextEnd();
    }
    if (this.account.lamports === null) {
      throw notReadYet(this.coin);
    }
    if (this.hasSyncedThisSession && this.#pass.hasNewTokens()) {
      this.sync.request();
    }
    return solanaBalances(this.#access);
  }

  getTransfersPage(page: PageRequest): Promise<TransfersPage> {
    return this.#activity.page(page);
  }

  async getKeyMaterial(): Promise<WalletKeyMaterial> {
    const { isPresumed, mnemonic, passphrase, path } = await this.#keyFile.read(this.#file);
    const derivation = isPresumed ? null : SolanaPath.label(path);
    return new WalletKeyMaterial({ seed: mnemonic, passphrase, derivation });
  }

  async getRestoreInfo(): Promise<string> {
    return (await this.#keyFile.read(this.#file)).mnemonic;
  }

  async validateAddress(address: string): Promise<boolean> {
    return isValidSolanaAddress(address);
  }

  estimateFeeRates(): Promise<FeeRateEstimates> {
    return estimateSolanaFeeRates(this.#access);
  }

  async buildRatePricedTransfer(order: SolanaTransferOrder): Promise<SolanaPendingTransaction> {
    const wish = wishOf(order);
    await this.#payments.admit(wish.order);
    const staged = await stageSolanaTransfer(this.#access, order);
    return new SolanaPendingTransaction(staged, (send) => this.#sends.send(send, wish));
  }

  async submitTransfer({ assetId, ...order }: TransferOrder): Promise<string> {
    const asset = [sol, ...this.#access.tokens().values()].find(({ id }) => id === (assetId || sol.id));
    if (!asset) {
      throw new TransactionException(`SolanaWallet cannot send ${assetId}`);
    }
    return payAtOnce(order, this.#services.clock, () => this.buildRatePricedTransfer({ ...order, asset }));
  }

  whatBecameOf(paysFor: string): PaymentStanding | null {
    return this.#payments.whatBecameOf(paysFor);
  }

  stakingSnapshot(options?: { refresh?: boolean }): Promise<StakingSnapshot> {
    return this.#stakes.snapshot(options);
  }

  stakeValidators(): Promise<readonly StakeValidator[]> {
    return this.#stakes.validators();
  }

  async stakedBalance(): Promise<bigint> {
    return this.#stakes.balance();
  }

  buildStake(order: StakeOrder): Promise<SolanaPendingTransaction> {
    const { amount, max: sweep, vote } = order;
    const key = orderOf({ amount, asset: sol, destination: `stake ${vote}`, sweep });
    return this.#pendingStep(key, () => stageStake(this.#access, this.#stakes.network, order));
  }

  buildUnstake(stakeAccount: string): Promise<SolanaPendingTransaction> {
    const key = orderOf({ amount: 0n, asset: sol, destination: `unstake ${stakeAccount}` });
    return this.#pendingStep(key, () => stageUnstake(this.#access, stakeAccount));
  }

  buildWithdraw(stakeAccount: string): Promise<SolanaPendingTransaction> {
    const { clock } = this.#services;
    const key = orderOf({ amount: 0n, asset: sol, destination: `withdraw ${stakeAccount}` });
    return this.#pendingStep(key, () => stageWithdraw(this.#access, stakeAccount, () => clock.now()));
  }

  describeTokenContract(address: string): Promise<TokenContractInfo> {
    return describeSolanaToken(this.#access, address);
  }

  /** Has a node try out a web page's transaction. `accountKeys` are all accounts of its message. */
  simulateDappTransaction(accountKeys: readonly string[], bytes: Uint8Array): Promise<SolanaDappTrial> {
    return this.#dappReads.simulate(accountKeys, bytes);
  }

  readLookupTables(tables: readonly string[]): Promise<SolanaLookupTables> {
    return this.#dappReads.readLookupTables(tables);
  }

  isBlockhashValid(blockhash: string): Promise<boolean> {
    return this.#dappReads.isBlockhashValid(blockhash);
  }

  signDappTransaction(bytes: Uint8Array): Promise<Uint8Array> {
    return this.#dappSends.sign(bytes);
  }

  sendDappTransaction(review: SolanaDappReview, bytes: Uint8Array): Promise<string> {
    return this.#dappSends.send(review, bytes);
  }

  /** For plain messages. Whoever calls has made sure that the bytes are no transaction. */
  signBytes(bytes: Uint8Array): Promise<Uint8Array> {
    return this.#signer.signBytes(bytes);
  }

  protected async openAccount(): Promise<SolanaState | null> {
    const phrase = await this.#keyFile.read(this.#file);
    return phrase.isPresumed ? null : this.#openState(phrase, false);
  }

  protected override async closeAccount(): Promise<void> {
    await this.#store.settled();
  }

  protected override async release(): Promise<void> {
    this.#liveUpdates.stop();
    this.#sideChannel.close();
    await super.release();
  }

  /** For a step of a stake. `order` tells equal ones, because a second stake would open at the next free address. */
  async #pendingStep(
    order: string,
    stage: () => Promise<StagedSolanaSend>,
  ): Promise<SolanaPendingTransaction> {
    await inWordsForStakes(() => this.#payments.admit(order));
    return new SolanaPendingTransaction(await stage(), (staged) =>
      inWordsForStakes(() => this.#sends.send(staged, { order })),
    );
  }

  #createAccess(): SolanaAccess {
    const isClosed = () => this.accountOrNull === null;
    const record = () => this.#store.write(this.account);
    return {
      get isClosed() {
        return isClosed();
      },
      addresses: new SolanaDerivedAddresses(),
      rentMinimum: new SolanaRentMinimum(),
      state: () => this.account,
      rpc: () => this.#currentNode.onMainnet(),
      sideRpc: () => this.#sideChannel.current,
      tokens: () =>
        new Map(
          this.#services.tokenCatalog().flatMap((asset) => {
            const mint = solanaMintOf(asset.id);
            return mint === null ? [] : [[mint, asset]];
          }),
        ),
      record: async () => record(),
      save: async () => {
        if (!isClosed()) {
          await record().catch((error) => AppLogger.w(`Solana state not saved: ${error}`));
        }
      },
    };
  }

  get #currentNode(): SolanaNode {
    this.#node ??= new SolanaNode(this.#newRpc());
    return this.#node;
  }

  #newRpc(): SolanaRpcClient {
    const { heliusApiKey, http } = this.#services;
    return new SolanaRpcClient(http, this.sync.nodeUrl, heliusApiKey);
  }

  async #runPass(isCurrent: () => boolean): Promise<SyncedSyncStatus | null> {
    if (!this.isOpen) {
      return null;
    }
    await this.#currentNode.stillOnMainnet();
    if (this.isAccountUnknown) {
      await this.#findAccount(isCurrent);
    }
    const result = isCurrent() ? await this.#pass.run(isCurrent) : null;
    if (result === null) {
      return null;
    }
    void this.#liveUpdates.refresh();
    return result.hasChanged ? SyncedSyncStatus.withNews : SyncedSyncStatus.instance;
  }

  #followLive(): void {
    if (this.isOpen && !this.isClosed) {
      this.#liveUpdates.start();
    }
  }

  /** Ends what a restore had to leave open. */
  async #findAccount(isCurrent: () => boolean): Promise<void> {
    const { mnemonic, passphrase } = await this.#keyFile.read(this.#file);
    const path = await this.#findPath({ mnemonic, passphrase });
    if (path === null) {
      throw new NetworkException('No Solana node told where the money of the phrase lies');
    }
    if (isCurrent()) {
      await this.enter(() => this.#make({ mnemonic, passphrase, path }, false));
      this.#liveUpdates.restart();
    }
  }

  /** Null without an answer. */
  #findPath(phrase: Bip39Phrase): Promise<SolanaPath | null> {
    const { jobs } = this.#services;
    const leaveNode = () => this.leaveNode();
    return findSolanaPath({ ...this.#access, connect: () => this.#newRpc(), jobs, leaveNode }, phrase);
  }

  /** Null: a pass has to find out first whether this is the path. */
  async #make(phrase: PathPhrase<SolanaPath>, isNew: boolean): Promise<SolanaState | null> {
    if (this.isClosed) {
      // Whoever closed it has deleted its file.
      throw new WalletClosedException('Solana wallet closed');
    }
    // The chain came late: no file of it lies under a password that a person has chosen.
    if (!isWalletSecretPassword(this.#file.password)) {
      throw new WalletException('A Solana wallet file is sealed only with a per-wallet random password');
    }
    await this.#keyFile.write(this.#file, solanaKeyFile.payloadOf(phrase));
    if (phrase.isPresumed) {
      return null;
    }
    const state = await this.#openState(phrase, isNew);
    if (!this.isClosed) {
      await this.#store.write(state).catch((error) => AppLogger.w(`Solana state not saved: ${error}`));
    }
    return state;
  }

  /** Takes up what the wallet knew, unless that is of another account. */
  async #openState(phrase: SolanaAccountPhrase, isNew: boolean): Promise<SolanaState> {
    const address = await deriveAccount('Solana', () => this.#services.jobs.run(solanaAddressOfJob, phrase));
    const known = isNew ? null : await this.#store.read();
    const state = known?.address === address ? known : new SolanaState(address, isNew ? 0n : null);
    this.#activity.open(state);
    return state;
  }
}

function chosenPath(derivation?: WalletDerivation | null): SolanaPath | null {
  try {
    return SolanaPath.fromDerivation(derivation);
  } catch (error) {
    throw new WalletException(error instanceof Error ? error.message : String(error));
  }
}

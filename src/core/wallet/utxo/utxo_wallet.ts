import { hex } from '@scure/base';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { FileSystem } from '#/platform/files/file_system';
import type { BackgroundJobs } from '#/platform/jobs/background_jobs';
import type { Sockets } from '#/platform/sockets/sockets';
import { AssetBalance } from '../../assets/asset_balance';
import { nativeAsset } from '../../assets/native_asset';
import { generateBip39Mnemonic } from '../../bip39/generate_bip39_mnemonic';
import { mnemonicToRestore } from '../../bip39/mnemonic_to_restore';
import type { CoinType } from '../../coins/coin_type';
import { AmountBelowDustException } from '../../error/amount_below_dust';
import { NetworkException, WalletClosedException, WalletException } from '../../error/exceptions';
import { KeyFile, type KeyFileLocation } from '../../keystore/key_file';
import type { WalletKeys } from '../../keystore/wallet_keys';
import type { NodeFailover } from '../../nodes/node_failover';
import { AccountWallet } from '../account_wallet';
import type { PathPhrase } from '../accounts/path_key_file';
import { SignedTransaction } from '../built_transaction';
import type { FeeRateEstimates } from '../fee_rate_estimates';
import type { LifecycleWallet, WalletRestore } from '../lifecycle_wallet';
import { payAtOnce } from '../payments/pay_at_once';
import { type PaymentStanding, type PaymentWish, wishOf } from '../payments/payment_under_way';
import type { PaymentsUnderWay } from '../payments/payments_under_way';
import type { PendingTransaction } from '../pending_transaction';
import { notReadYet } from '../sync/not_read_yet';
import { PassLoop } from '../sync/pass_loop';
import type { SyncStatus } from '../sync_status';
import type {
  PageRequest,
  RatePricedEngineOps,
  RatePricedOrder,
  SyncNowOps,
  TransferOrder,
  TransfersPage,
  WalletEngineOps,
} from '../wallet_capabilities';
import { WalletKeyMaterial } from '../wallet_key_material';
import type { AccountPhrase } from './account_keys';
import { AccountOpener, type AccountOrigin, type AccountProbe } from './account_opener';
import { buildSend, type UtxoOrder } from './build_send';
import { newestFirst } from './compute_ledger';
import { ServerLink } from './server_link';
import type { UtxoAccount } from './utxo_account';
import type { UtxoChain } from './utxo_chain';
import { UtxoPass } from './utxo_pass';
import { utxoPayments } from './utxo_sends';
import { UtxoServer } from './utxo_server';
import { WrongChainException } from './utxo_server_errors';
import type { PendingSend } from './utxo_state';
import type { UtxoStateStore } from './utxo_state_store';

const periodMs = 30_000;
const pageSize = 10;

export interface UtxoWalletServices {
  readonly clock: DeviceClock;
  readonly files: FileSystem;
  readonly jobs: BackgroundJobs;
  readonly sockets: Sockets;
  /** The node to begin with. */
  readonly nodeUrl: string;
  readonly nodeFailover: NodeFailover;
}

/** What a restore has chosen, and what it found on its way. */
export interface PathChoice<Path extends string> {
  readonly path: Path;
  readonly probe: AccountProbe | null;
  /** The coins could as well be elsewhere: no server has told. */
  readonly isPresumed?: boolean;
}

/** The wallet of a chain whose coins are outputs of transactions, over any Electrum server. */
export abstract class UtxoWallet<Path extends string>
  extends AccountWallet<UtxoAccount>
  implements LifecycleWallet, WalletEngineOps, RatePricedEngineOps, SyncNowOps
{
  readonly coin: CoinType;
  protected readonly sync: PassLoop;
  protected readonly link: ServerLink;
  protected readonly opener: AccountOpener<Path>;
  readonly #chain: UtxoChain<Path>;
  readonly #keyFile: KeyFile<WalletKeys & AccountPhrase<Path>>;
  readonly #pass: UtxoPass;
  readonly #payments: PaymentsUnderWay<PendingSend>;

  constructor(
    protected readonly file: KeyFileLocation,
    protected readonly services: UtxoWalletServices,
    chain: UtxoChain<Path>,
  ) {
    super();
    this.coin = chain.coin;
    this.#chain = chain;
    this.#keyFile = new KeyFile(services.files, chain.keyFile);
    const { clock, jobs, nodeFailover, nodeUrl } = services;
    this.opener = new AccountOpener({ chain, clock, jobs, openStore: () => this.openStore() });
    this.link = new ServerLink(
      () => this.connect(),
      () => this.sync.requestSoon(),
    );
    this.#payments = utxoPayments({
      network: chain,
      clock,
      account: () => this.accountOrNull,
      connect: () => this.connect(),
      onNews: () => {
        this.statuses.tellNews();
        this.sync.request();
      },
    });
    this.#pass = new UtxoPass({
      network: chain,
      link: this.link,
      statuses: this.statuses,
      account: () => this.accountOrNull,
      payments: this.#payments,
      greet: (server) => this.greet(server),
    });
    this.sync = new PassLoop({
      coin: chain.coin,
      periodMs,
      nodeUrl,
      nodeFailover,
      statuses: this.statuses,
      pass: (isCurrent) => this.#runPass(isCurrent),
      judge: (error) => (error instanceof WrongChainException ? 'wrong' : 'doubtful'),
      dropConnection: () => this.link.drop(),
    });
  }

  abstract estimateFeeRates(): Promise<FeeRateEstimates>;

  protected abstract openStore(): Promise<UtxoStateStore>;
  /** For a restore that leaves the path open. */
  protected abstract findPath(mnemonic: string, passphrase: string): Promise<PathChoice<Path>>;

  /** What else the chain wants to know of a server, at each pass. */
  protected async greet(_server: UtxoServer): Promise<void> {}

  async generate(): Promise<string> {
    this.ensureNotOpen('generate');
    const [path] = Object.keys(this.#chain.paths) as [Path];
    let mnemonic = '';
    await this.enter(async () => {
      mnemonic = await generateBip39Mnemonic();
      return this.#make({ mnemonic, passphrase: '', path }, { isNew: true });
    });
    return mnemonic;
  }

  async restore({ derivation, passphrase, seed }: WalletRestore): Promise<void> {
    this.ensureNotOpen('restore');
    await this.enter(async () => {
      const mnemonic = await mnemonicToRestore(seed, this.coin.displayName);
      const named = this.#pathOf(derivation);
      const choice: PathChoice<Path> = named
        ? { path: named, probe: null }
        : await this.findPath(mnemonic, passphrase);
      const { isPresumed, path, probe } = choice;
      return this.#make({ mnemonic, passphrase, path, isPresumed }, { probe });
    });
  }

  override async rescan(): Promise<void> {
    this.#pass.force();
    this.sync.restart();
  }

  override async store(): Promise<void> {
    if (!this.isAccountUnknown) {
      await this.account.save();
    }
  }

  async getAddress(): Promise<string> {
    const { account } = this;
    const { state } = account;
    const address = await account.nextAddress();
    if (account.state !== state) {
      this.sync.request();
    }
    return address;
  }

  async getBalances(): Promise<ReadonlyMap<string, AssetBalance>> {
    await this.#firstScan();
    const asset = nativeAsset(this.coin);
    const coins = this.account.ledger.coins.filter(({ hasTokens }) => !hasTokens);
    const sumOf = (some: typeof coins) => some.reduce((sum, { value }) => sum + value, 0n);
    const balance = { total: sumOf(coins), unlocked: sumOf(coins.filter(this.#chain.isSpendable)) };
    return new Map([[asset.id, new AssetBalance({ asset, ...balance })]]);
  }

  /** The size of a page is fixed. */
  async getTransfersPage({ offset }: PageRequest): Promise<TransfersPage> {
    await this.#firstScan();
    const { transfers } = this.account.ledger;
    const end = offset + pageSize;
    const page = transfers.slice(offset, end);
    return {
      transfers: offset === 0 ? [...this.#payments.rows, ...page].sort(newestFirst) : page,
      hasOlder: end < transfers.length,
    };
  }

  async getKeyMaterial(): Promise<WalletKeyMaterial> {
    const { isPresumed, mnemonic, passphrase, path } = await this.#keyFile.read(this.file);
    const derivation = isPresumed ? null : this.#chain.paths[path];
    return new WalletKeyMaterial({ seed: mnemonic, passphrase, derivation });
  }

  async getRestoreInfo(): Promise<string> {
    return (await this.#keyFile.read(this.file)).mnemonic;
  }

  async validateAddress(address: string): Promise<boolean> {
    try {
      this.#chain.scriptOf(address);
      return true;
    } catch {
      return false;
    }
  }

  async buildRatePricedTransfer(order: RatePricedOrder): Promise<PendingTransaction> {
    const { amount, asset, destination, feeRate, sweep = false } = order;
    this.#ensureOwn(asset.id);
    const { dustMessage, dustOf, scriptOf } = this.#chain;
    const script = scriptOf(destination);
    const minimum = dustOf(script);
    if (!sweep && amount < minimum) {
      throw new AmountBelowDustException(dustMessage(minimum), nativeAsset(this.coin), minimum);
    }
    const wish = wishOf({ ...order, destination: hex.encode(script) }); // However it is written.
    await this.#payments.admit(wish.order);
    return this.build({ amount: sweep ? null : amount, destination: script, feeRate, wish });
  }

  async submitTransfer({ assetId, ...order }: TransferOrder): Promise<string> {
    const asset = nativeAsset(this.coin);
    if (assetId !== '') {
      this.#ensureOwn(assetId);
    }
    return payAtOnce(order, this.services.clock, async () => {
      const { normal: feeRate } = await this.estimateFeeRates();
      return this.buildRatePricedTransfer({ ...order, asset, feeRate });
    });
  }

  whatBecameOf(paysFor: string): PaymentStanding | null {
    return this.#payments.whatBecameOf(paysFor);
  }

  protected connect(): UtxoServer {
    return new UtxoServer(this.services.sockets, this.sync.nodeUrl, this.#chain);
  }

  protected async build(order: UtxoOrder): Promise<PendingTransaction> {
    const { account } = this;
    const { plan, raw, txid } = await buildSend(
      {
        account,
        chain: this.#chain,
        jobs: this.services.jobs,
        readPhrase: () => this.#keyFile.read(this.file),
      },
      order,
    );
    return new SignedTransaction(txid, plan.amount, plan.fee, () =>
      this.#payments.send(this.#paymentOf(txid, raw, order.wish)),
    );
  }

  protected override closeAccount(account: UtxoAccount): Promise<void> {
    return account.close();
  }

  protected async openAccount(): Promise<UtxoAccount | null> {
    const phrase = await this.#keyFile.read(this.file);
    return phrase.isPresumed ? null : this.opener.open(phrase);
  }

  async #runPass(isCurrent: () => boolean): Promise<SyncStatus | null> {
    if (this.isAccountUnknown) {
      await this.#findAccount(isCurrent);
    }
    return this.#pass.run(isCurrent);
  }

  /** Ends what a restore had to leave open. */
  async #findAccount(isCurrent: () => boolean): Promise<void> {
    await this.link.server.verifyChain();
    const { mnemonic, passphrase } = await this.#keyFile.read(this.file);
    const { isPresumed, path, probe } = await this.findPath(mnemonic, passphrase);
    if (isPresumed) {
      throw new NetworkException(`No ${this.coin.displayName} server told where the coins of the phrase lie`);
    }
    if (isCurrent()) {
      await this.enter(() => this.#make({ mnemonic, passphrase, path }, { probe }));
    }
  }

  /** Writes the wallet's files. Null: a pass has to find out first whether this is the path. */
  async #make(phrase: PathPhrase<Path>, origin: AccountOrigin): Promise<UtxoAccount | null> {
    if (this.isClosed) {
      // Whoever closed it has deleted its files.
      throw new WalletClosedException(`${this.coin.displayName} wallet closed`);
    }
    await this.#keyFile.write(this.file, this.#chain.keyFile.payloadOf(phrase));
    if (phrase.isPresumed) {
      return null;
    }
    const account = await this.opener.open(phrase, origin);
    if (!this.isClosed) {
      await account.save();
    }
    return account;
  }

  /** Rather late, or never, than a zero that frightens people. */
  async #firstScan(): Promise<void> {
    if (this.isAccountUnknown || !this.account.isScanned) {
      await this.sync.nextEnd();
    }
    if (!this.account.isScanned) {
      throw notReadYet(this.coin);
    }
  }

  #ensureOwn(assetId: string): void {
    if (assetId !== nativeAsset(this.coin).id) {
      throw new RangeError(`${this.constructor.name} cannot send ${assetId}`);
    }
  }

  #paymentOf(txId: string, raw: string, wish: PaymentWish): PendingSend {
    const sentAt = this.services.clock.now();
    return { txId, raw, ...wish, sentAt, fate: 'open', landedAt: null, missedAt: null, isUnclear: true };
  }

  #pathOf(derivation: WalletRestore['derivation']): Path | null {
    try {
      return this.#chain.pathFromDerivation(derivation);
    } catch (error) {
      throw new WalletException(error instanceof Error ? error.message : String(error));
    }
  }
}

import { equals } from '#/toolkit/equality';
import { isValidEvmAddress } from '../../address/codecs/is_valid_evm_address';
import type { Asset } from '../../assets/asset';
import type { AssetBalance } from '../../assets/asset_balance';
import { nativeAsset } from '../../assets/native_asset';
import { CoinType } from '../../coins/coin_type';
import { TransactionException } from '../../error/transaction_errors';
import type { KeyFileLocation } from '../../keystore/key_file';
import { nodeHost } from '../../nodes/node_host';
import { AppLogger } from '../../utils/logger';
import type { BalanceMap } from '../accounts/account_balances';
import { SingleKeyWallet } from '../accounts/single_key_wallet';
import type { FeeRateEstimates } from '../fee_rate_estimates';
import { findRecord } from '../history/find_record';
import type { LifecycleWallet } from '../lifecycle_wallet';
import { payAtOnce } from '../payments/pay_at_once';
import { type PaymentStanding, wishOf } from '../payments/payment_under_way';
import { PassLoop } from '../sync/pass_loop';
import { SyncedSyncStatus, type SyncStatus } from '../sync_status';
import type { TokenContractInfo } from '../token_contract_info';
import type { TokenWalletServices } from '../token_wallet_services';
import type {
  PageRequest,
  RatePricedEngineOps,
  RatePricedOrder,
  SyncNowOps,
  TokenDirectoryOps,
  TransferOrder,
  TransfersPage,
  WalletEngineOps,
} from '../wallet_capabilities';
import { estimateEvmFeeRates } from './estimate_evm_fee_rates';
import type { EvmAccess } from './evm_access';
import type { EvmAccount } from './evm_account';
import { EvmBalances } from './evm_balances';
import { type ContractCallOrder, type DappTransactionOrder, EvmContracts } from './evm_contracts';
import { evmKeyFile } from './evm_key_file';
import { EvmNode } from './evm_node';
import type { EvmPendingTransaction } from './evm_pending_transaction';
import { EvmRpcClient } from './evm_rpc_client';
import { type ContractCallReceipt, EvmSends } from './evm_sends';
import { hexToInt } from './hex_quantity';
import { ethRecordPages, type ListedEthRecord } from './history/eth_record_pages';
import type { EthTxRecord } from './history/eth_records';
import type { EtherscanHistorySource } from './history/etherscan_history_source';
import { EvmActivity } from './history/evm_activity';
import type { EvmActivityView } from './history/evm_activity_rows';
import { stageTransfer } from './stage_transfer';

const periodMs = 15_000;

export interface EvmWalletServices extends TokenWalletServices {
  readonly historySource: EtherscanHistorySource;
}

/** An Ethereum wallet: one account, whose key it holds while it is open. */
export class EvmWallet
  extends SingleKeyWallet<EvmAccount>
  implements LifecycleWallet, WalletEngineOps, RatePricedEngineOps, TokenDirectoryOps, SyncNowOps
{
  readonly coin = CoinType.ethereum;
  protected readonly sync: PassLoop;
  readonly #services: EvmWalletServices;
  readonly #access: EvmAccess;
  readonly #balances: EvmBalances;
  readonly #sends: EvmSends;
  readonly #contracts: EvmContracts;
  readonly #activity: EvmActivity;
  #node: EvmNode | null = null;
  #tip = 0;
  /** They can have been read between two passes, or in one that was given up. */
  #toldBalances: BalanceMap | null = null;

  constructor(file: KeyFileLocation, services: EvmWalletServices) {
    super(file, services, evmKeyFile);
    this.#services = services;
    const { clock, historySource, nodeFailover, nodeUrl, tokenCatalog } = services;
    this.sync = new PassLoop({
      coin: this.coin,
      periodMs,
      nodeUrl,
      nodeFailover,
      statuses: this.statuses,
      pass: (isCurrent) => this.#pass(isCurrent),
      dropConnection: () => {
        this.#node = null;
      },
    });
    this.#access = this.accessAt(() => this.#currentNode.onMainnet());
    this.#balances = new EvmBalances({ clock, tokenCatalog, isCurrent: (node) => node === this.#node });
    this.#sends = new EvmSends({
      access: this.#access,
      clock,
      file: this.payments,
      findInHistory: (since, isSought) => {
        const read = ethRecordPages((address, page) => historySource.nativeTxs(address, page));
        return findRecord<ListedEthRecord<EthTxRecord>>({
          read: (cursor) => read(this.account.address, cursor),
          isSought,
          since,
        });
      },
      assets: () => this.#assets,
      tip: () => this.#tip,
      onSent: () => this.onSent(),
    });
    this.#contracts = new EvmContracts({ access: this.#access, clock, sends: this.#sends });
    this.#activity = new EvmActivity({
      clock,
      historySource,
      payments: this.#sends.payments,
      view: (address) => this.#activityView(address),
    });
  }

  async getAddress(): Promise<string> {
    return this.account.address;
  }

  async getBalances(): Promise<ReadonlyMap<string, AssetBalance>> {
    const { address } = this.account;
    const balances = await this.#balances.get(this.#currentNode, address);
    return this.#sends.payments.without(balances);
  }

  async getTransfersPage({ offset }: PageRequest): Promise<TransfersPage> {
    return this.#activity.page(this.account.address, offset);
  }

  async validateAddress(address: string): Promise<boolean> {
    return isValidEvmAddress(address);
  }

  estimateFeeRates(): Promise<FeeRateEstimates> {
    return estimateEvmFeeRates(this.#access);
  }

  async buildRatePricedTransfer(order: RatePricedOrder): Promise<EvmPendingTransaction> {
    return this.#sends.prepare(wishOf(order), (replaced) => stageTransfer(this.#access, order, replaced));
  }

  /** At the normal speed. */
  async createTransaction(order: Omit<RatePricedOrder, 'feeRate'>): Promise<EvmPendingTransaction> {
    const { normal: feeRate } = await this.estimateFeeRates();
    return this.buildRatePricedTransfer({ ...order, feeRate });
  }

  async submitTransfer({ assetId, ...order }: TransferOrder): Promise<string> {
    const asset = this.#assets.find(({ id }) => id === assetId);
    if (!asset) {
      throw new TransactionException(`EvmWallet cannot send ${assetId} — not ETH or a token in your list`);
    }
    return payAtOnce(order, this.#services.clock, () => this.createTransaction({ ...order, asset }));
  }

  whatBecameOf(paysFor: string): PaymentStanding | null {
    return this.#sends.payments.whatBecameOf(paysFor);
  }

  describeTokenContract(address: string): Promise<TokenContractInfo> {
    return this.#contracts.describeToken(address);
  }

  /** Asks a contract and gives its answer in hexadecimal. */
  callContract(question: { readonly data: string; readonly to: string }): Promise<string> {
    return this.#contracts.read(question);
  }

  /** Gives the hash as soon as the network has the call; `waitForReceipt` tells how it went. */
  sendContractCall(order: ContractCallOrder): Promise<string> {
    return this.#contracts.call(order);
  }

  waitForReceipt(hash: string): Promise<ContractCallReceipt> {
    return this.#sends.waitForReceipt(hash);
  }

  stageDappTransaction(order: DappTransactionOrder): Promise<EvmPendingTransaction> {
    return this.#contracts.stageDappTransaction(order);
  }

  /** A web page's question to the node. */
  rpcCall(method: string, params: readonly unknown[]): Promise<unknown> {
    return this.#contracts.rpcCall(method, params);
  }

  async signDigest(digest: Uint8Array): Promise<string> {
    return this.account.signDigest(digest);
  }

  async signPersonalMessage(message: Uint8Array): Promise<string> {
    return this.account.signPersonalMessage(message);
  }

  get #assets(): readonly Asset[] {
    return [nativeAsset(this.coin), ...this.#services.tokenCatalog()];
  }

  get #currentNode(): EvmNode {
    const { nodeUrl } = this.sync;
    this.#node ??= new EvmNode(nodeUrl, new EvmRpcClient(this.#services.http, nodeUrl));
    return this.#node;
  }

  async #pass(isCurrent: () => boolean): Promise<SyncStatus | null> {
    if (!this.isOpen) {
      return null;
    }
    const node = this.#currentNode;
    const rpc = await node.stillOnMainnet();
    const readBalances = async () => {
      const tip = hexToInt(await rpc.call('eth_blockNumber'));
      await this.#balances.refresh(node, this.account.address);
      this.#tip = isCurrent() ? tip : this.#tip;
    };
    await readBalances();
    const hasSettled = await this.#sends.payments.follow(readBalances);
    if (!isCurrent()) {
      return null;
    }
    AppLogger.i(`Ethereum sync: tip=${this.#tip} node=${nodeHost(this.sync.nodeUrl)} → Synced`);
    const { latest } = this.#balances;
    const hasNews = hasSettled || !equals(latest, this.#toldBalances);
    this.#toldBalances = latest;
    return hasNews ? SyncedSyncStatus.withNews : SyncedSyncStatus.instance;
  }

  #activityView(address: string): EvmActivityView {
    const { hidesDust, hidesUnknownTokens, onTokenFound, tokenCatalog } = this.#services;
    return {
      address,
      tip: this.#tip,
      hidesDust: hidesDust(),
      hidesUnknownTokens: hidesUnknownTokens(),
      tokens: new Map(tokenCatalog().map((token) => [token.id, token])),
      onTokenFound,
    };
  }
}

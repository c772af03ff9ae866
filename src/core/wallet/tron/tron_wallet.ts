import { isValidTronAddress } from '../../address/codecs/tron_address';
import type { AssetBalance } from '../../assets/asset_balance';
import { CoinType } from '../../coins/coin_type';
import { TransactionException } from '../../error/transaction_errors';
import type { KeyFileLocation } from '../../keystore/key_file';
import { nodeHost } from '../../nodes/node_host';
import { AppLogger } from '../../utils/logger';
import { SingleKeyWallet } from '../accounts/single_key_wallet';
import { FeeRateEstimates } from '../fee_rate_estimates';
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
  SyncNowOps,
  TokenDirectoryOps,
  TransferOrder,
  TransfersPage,
  WalletEngineOps,
} from '../wallet_capabilities';
import type { TronPlannedCall } from './estimate_tron_calls_cost';
import { TronActivity } from './history/tron_activity';
import type { TronActivityView } from './history/tron_activity_rows';
import type { TronHistorySource } from './history/tron_history_records';
import type { TronCallOrder } from './stage_tron_call';
import { stageTronTransfer, type TronTransferOrder, trx } from './stage_tron_transfer';
import { takeUpEarlierSends } from './take_up_earlier_sends';
import type { TronAccount } from './tron_account';
import { TronBalances } from './tron_balances';
import type { TronConstantCall, TronContractCall } from './tron_constant_call';
import { TronContracts, type TronDappOrder, type TronEarlierFate } from './tron_contracts';
import type { TronFeeQuote } from './tron_fee_quote';
import { TronHead } from './tron_head';
import { tronKeyFile } from './tron_key_file';
import { TronNode } from './tron_node';
import { readTronHead, type TronPaymentParts } from './tron_payment_parts';
import type { TronPendingTransaction } from './tron_pending_transaction';
import { TronPrices } from './tron_prices';
import { TronRpcClient } from './tron_rpc_client';
import { type TronCallReceipt, TronSends } from './tron_sends';
import type { TronRawTransaction } from './tron_transaction';

const periodMs = 6_000;

export interface TronWalletServices extends TokenWalletServices {
  /** For nodes of TronGrid. */
  readonly apiKey: string;
  readonly historySource: TronHistorySource;
}

/** A Tron wallet: one account, whose key it holds while it is open. */
export class TronWallet
  extends SingleKeyWallet<TronAccount>
  implements LifecycleWallet, WalletEngineOps, RatePricedEngineOps, TokenDirectoryOps, SyncNowOps
{
  readonly coin = CoinType.tron;
  protected readonly sync: PassLoop;
  readonly #path: string;
  readonly #services: TronWalletServices;
  readonly #head: TronHead;
  readonly #balances: TronBalances;
  readonly #parts: TronPaymentParts;
  readonly #sends: TronSends;
  readonly #contracts: TronContracts;
  readonly #activity: TronActivity;
  #node: TronNode | null = null;
  /** Of the balances, when a pass last told of them. */
  #toldMoves = 0;

  constructor(file: KeyFileLocation, services: TronWalletServices) {
    super(file, services, tronKeyFile);
    this.#path = file.path;
    this.#services = services;
    const { clock, historySource, nodeFailover, nodeUrl, onTokenFound, tokenCatalog } = services;
    this.#head = new TronHead(clock);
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
      onNodeChanged: () => this.#head.forgetNode(),
    });
    this.#balances = new TronBalances({ clock, tokenCatalog, isCurrent: (node) => node === this.#node });
    this.#parts = this.#createParts();
    this.#sends = new TronSends({
      ...this.#parts,
      file: this.payments,
      findInHistory: ({ sentAt, txId }) =>
        findRecord({
          read: (cursor) => historySource.transactions(this.account.base58, cursor),
          isSought: (record) => record.txId === txId,
          since: sentAt,
        }),
      tip: () => this.#head.number,
      onSent: () => this.onSent(),
    });
    this.#contracts = new TronContracts({ ...this.#parts, sends: this.#sends });
    this.#activity = new TronActivity({
      clock,
      historySource,
      payments: this.#sends.payments,
      balancesMovedAt: () => this.#balances.movedAt,
      onTokenFound,
      view: (address) => this.#activityView(address),
    });
  }

  override get isAccountActivated(): boolean | null {
    return this.#balances.isActivated;
  }

  async getAddress(): Promise<string> {
    return this.account.base58;
  }

  async getBalances(): Promise<ReadonlyMap<string, AssetBalance>> {
    const balances = await this.#balances.get(this.#currentNode, this.account.base58);
    return this.#sends.payments.without(balances);
  }

  async getTransfersPage({ offset }: PageRequest): Promise<TransfersPage> {
    return this.#activity.page(this.account.base58, offset);
  }

  async validateAddress(address: string): Promise<boolean> {
    return isValidTronAddress(address.trim());
  }

  /** The chain has one price for all, which depends on the account and not on speed. */
  async estimateFeeRates(): Promise<FeeRateEstimates> {
    return new FeeRateEstimates({ slow: 0, normal: 0, fast: 0 });
  }

  async buildRatePricedTransfer(order: TronTransferOrder): Promise<TronPendingTransaction> {
    return this.#sends.prepare(wishOf(order), () => stageTronTransfer(this.#parts, order));
  }

  async submitTransfer({ assetId, ...order }: TransferOrder): Promise<string> {
    const asset = [trx, ...this.#services.tokenCatalog()].find(({ id }) => id === assetId);
    if (!asset) {
      throw new TransactionException(
        `This TRON wallet cannot send ${assetId}: not TRX or a token in your list`,
      );
    }
    return payAtOnce(order, this.#services.clock, () => this.buildRatePricedTransfer({ ...order, asset }));
  }

  whatBecameOf(paysFor: string): PaymentStanding | null {
    return this.#sends.payments.whatBecameOf(paysFor);
  }

  describeTokenContract(address: string): Promise<TokenContractInfo> {
    return this.#contracts.describeToken(address);
  }

  callContract(question: Omit<TronContractCall, 'callValue'>): Promise<TronConstantCall> {
    return this.#contracts.read(question);
  }

  /** Gives the id as soon as the network has the call; `waitForReceipt` tells how it went. */
  sendContractCall(order: TronCallOrder): Promise<string> {
    return this.#contracts.call(order);
  }

  /** The TRX that these calls need together. */
  estimateCallsCost(calls: readonly TronPlannedCall[]): Promise<bigint> {
    return this.#contracts.estimateCallsCost(calls);
  }

  waitForReceipt(txId: string, timeLimitMs: number): Promise<TronCallReceipt> {
    return this.#sends.waitForReceipt(txId, timeLimitMs);
  }

  /** In sun, as the node has it now. */
  trxBalance(): Promise<bigint> {
    return this.#contracts.trxBalance();
  }

  /** Of one of the chain's own tokens, which the wallet doesn't look after. */
  trc10Balance(number: string): Promise<bigint> {
    return this.#contracts.trc10Balance(number);
  }

  /** What a web page's transaction costs. Throws when it can't be paid or would fail. */
  quoteDappTransaction(raw: TronRawTransaction): Promise<TronFeeQuote> {
    return this.#contracts.quoteDappTransaction(raw);
  }

  /** What became of one like it that was signed for a page before. */
  earlierDappTransaction(
    order: Pick<TronDappOrder, 'pageOrder' | 'rawBytes'>,
  ): Promise<TronEarlierFate | null> {
    return this.#contracts.earlierForPage(order);
  }

  signDappTransaction(transaction: TronDappOrder): Promise<string> {
    return this.#contracts.signDappTransaction(transaction);
  }

  async signMessageV2(message: Uint8Array): Promise<string> {
    return this.account.signMessageV2(message);
  }

  protected override async openAccount(): Promise<TronAccount> {
    const account = await super.openAccount();
    await takeUpEarlierSends(this.#services.files, this.#path, this.payments);
    return account;
  }

  get #currentNode(): TronNode {
    const { nodeUrl } = this.sync;
    const { apiKey, http } = this.#services;
    this.#node ??= new TronNode(nodeUrl, new TronRpcClient(http, nodeUrl, { apiKey }));
    return this.#node;
  }

  #createParts(): TronPaymentParts {
    const { clock } = this.#services;
    const access = this.accessAt(() => this.#currentNode.onMainnet());
    return { access, clock, balances: this.#balances, prices: new TronPrices(clock) };
  }

  async #pass(isCurrent: () => boolean): Promise<SyncStatus | null> {
    if (!this.isOpen) {
      return null;
    }
    const node = this.#currentNode;
    const rpc = await node.stillOnMainnet();
    const readBalances = async () => {
      const head = await readTronHead(rpc);
      await this.#balances.refresh(node, this.account.base58);
      if (isCurrent()) {
        this.#head.observe(head);
      }
    };
    await readBalances();
    const hasSettled = await this.#sends.payments.follow(readBalances);
    if (!isCurrent()) {
      return null;
    }
    AppLogger.d(`TRON sync: tip=${this.#head.number} node=${nodeHost(this.sync.nodeUrl)} → Synced`);
    const { moves } = this.#balances;
    const hasNews = hasSettled || moves !== this.#toldMoves;
    this.#toldMoves = moves;
    return hasNews ? SyncedSyncStatus.withNews : SyncedSyncStatus.instance;
  }

  #activityView(address: string): TronActivityView {
    const { hidesDust, hidesUnknownTokens, tokenCatalog } = this.#services;
    return {
      address,
      headNumber: this.#head.number,
      headTimeMs: this.#head.timestampMs,
      hidesDust: hidesDust(),
      hidesUnknownTokens: hidesUnknownTokens(),
      tokens: new Map(tokenCatalog().map((token) => [token.id, token])),
    };
  }
}

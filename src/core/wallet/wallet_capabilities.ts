import { token } from '#/toolkit/locator';
import type { Asset } from '../assets/asset';
import type { ChainSendOptions } from './chain_send_options';
import type { FeeRateEstimates } from './fee_rate_estimates';
import type { PaymentTerms } from './payments/payment_under_way';
import type { PendingTransaction } from './pending_transaction';
import type { PoolMigrationStatus, PoolMigrationStepResult } from './pool_migration';
import type { PoolName } from './pool_name';
import type { ReceiveAddressKind } from './receive_address_kind';
import type { StakeValidator, StakingSnapshot } from './staking_snapshot';
import type { TokenContractInfo } from './token_contract_info';
import type { WalletTransfer } from './wallet_transfer';

export interface TransferOrder extends PaymentTerms {
  /** In atomic units, as the fee. */
  readonly amount: bigint;
  readonly assetId: string;
  readonly comment: string;
  readonly destination: string;
  readonly fee: bigint;
  readonly options: ChainSendOptions;
}

export interface PageRequest {
  readonly limit: number;
  readonly offset: number;
}

export interface TransfersPage {
  /** Newest first. A page in the middle can be short or even empty, because wallets leave out spam and dust. */
  readonly transfers: readonly WalletTransfer[];
  /** Whether the next page, at `offset + limit`, is worth asking for. Nothing else tells the end of the history. */
  readonly hasOlder: boolean;
  /** The service that lists payments doesn't answer: these are known from before, and newer ones can be missing. */
  readonly isOutdated?: boolean;
}

/** What every chain's wallet can do. */
export interface WalletEngineOps {
  /** Callers ask for pages of 10. */
  getTransfersPage(page: PageRequest): Promise<TransfersPage>;
  /** Builds, signs and sends in one step, and gives the transaction's id. */
  submitTransfer(order: TransferOrder): Promise<string>;
  /** Whether the address, without blanks around it, belongs to this chain. */
  validateAddress(address: string): Promise<boolean>;
  store(): Promise<void>;
}

export interface RatePricedOrder extends PaymentTerms {
  readonly amount: bigint;
  readonly asset: Asset;
  readonly destination: string;
  readonly feeRate: number;
  /** Spends all that it can; the result tells how much that is. Default: false. */
  readonly sweep?: boolean;
  /** Default: `NoSendOptions`. */
  readonly options?: ChainSendOptions;
  readonly comment?: string;
}

/** Transfers that the user sees with their fee before they are sent: all chains but Zano. */
export interface RatePricedEngineOps {
  /** Zero where the user has no choice of speed. */
  estimateFeeRates(): Promise<FeeRateEstimates>;
  buildRatePricedTransfer(order: RatePricedOrder): Promise<PendingTransaction>;
}

/** Ethereum, TRON, Solana. */
export interface TokenDirectoryOps {
  describeTokenContract(address: string): Promise<TokenContractInfo>;
}

/** All chains but Zano and Monero. */
export interface SyncNowOps {
  /** Runs one pass and waits for its end. */
  syncNow(): Promise<void>;
}

/** Monero, Zcash. */
export interface RestoreHeightOps {
  /** The height from which the wallet scans. */
  restoreHeight(): Promise<number>;
}

export interface IonicSwapTerms {
  readonly destination: string;
  readonly fee: bigint;
  readonly giveAmount: bigint;
  readonly giveAssetId: string;
  readonly receiveAmount: bigint;
  readonly receiveAssetId: string;
}

/** Zano. */
export interface ZanoSwapOps {
  /** Gives the transaction's id. */
  registerAlias(registration: { address: string; alias: string }): Promise<string>;
  /** Gives the proposal as hexadecimal text. */
  generateIonicSwapProposal(terms: IonicSwapTerms): Promise<string>;
}

export const zanoSwapOpsToken = token<ZanoSwapOps>('ZanoSwapOps');

/** An object of the engine's JSON. */
export type EngineObject = Readonly<Record<string, unknown>>;

/** Zano: what web pages may ask of the engine, in its own words. */
export interface ZanoCompanionOps {
  invokeRaw(method: string, params: EngineObject): Promise<EngineObject>;
  getRecentTxsRaw(page: { count: number; offset: number }): Promise<EngineObject>;
  getWalletInfoRaw(): Promise<EngineObject>;
}

export interface StakeOrder {
  readonly amount: bigint;
  /** As much as possible is staked, whatever the amount is. */
  readonly max: boolean;
  /** The validator's address. */
  readonly vote: string;
}

/** Solana. Amounts are lamports. */
export interface StakingOps {
  /** As last read; with `refresh` the network is asked first. */
  stakingSnapshot(options?: { refresh?: boolean }): Promise<StakingSnapshot>;
  stakeValidators(): Promise<readonly StakeValidator[]>;
  stakedBalance(): Promise<bigint>;
  buildStake(order: StakeOrder): Promise<PendingTransaction>;
  buildUnstake(stakeAccount: string): Promise<PendingTransaction>;
  buildWithdraw(stakeAccount: string): Promise<PendingTransaction>;
}

/** Zcash. */
export interface ReceiveAddressKindsOps {
  /** The engine knows only practice coins, though the addresses look like any others. */
  readonly holdsPracticeCoins: boolean;
  /** In the order of the kinds; the unified address is always there. */
  receiveAddresses(): Promise<ReadonlyMap<ReceiveAddressKind, string>>;
}

/** Zcash. */
export interface PoolBalancesOps {
  poolBalances(): Promise<ReadonlyMap<PoolName, bigint>>;
  /** The transparent funds that can be shielded. */
  unshieldedBalance(): Promise<bigint>;
}

/** Zcash. */
export interface ShieldFundsOps {
  /** Moves all transparent funds into the shielded pool. Throws `InsufficientFundsException` when there are none. */
  stageShield(): Promise<PendingTransaction>;
}

/** Zcash. */
export interface PoolMigrationOps {
  migrationStatus(): Promise<PoolMigrationStatus>;
  /** Throws a `TransactionException` when the step fails. */
  runMigrationStep(): Promise<PoolMigrationStepResult>;
}

export interface WalletCapabilities {
  readonly WalletEngineOps: WalletEngineOps;
  readonly RatePricedEngineOps: RatePricedEngineOps;
  readonly TokenDirectoryOps: TokenDirectoryOps;
  readonly SyncNowOps: SyncNowOps;
  readonly RestoreHeightOps: RestoreHeightOps;
  readonly ZanoSwapOps: ZanoSwapOps;
  readonly ZanoCompanionOps: ZanoCompanionOps;
  readonly StakingOps: StakingOps;
  readonly ReceiveAddressKindsOps: ReceiveAddressKindsOps;
  readonly PoolBalancesOps: PoolBalancesOps;
  readonly ShieldFundsOps: ShieldFundsOps;
  readonly PoolMigrationOps: PoolMigrationOps;
}

import type { Asset } from '#/core/assets/asset';
import type { AssetBalance } from '#/core/assets/asset_balance';
import type { CoinType } from '#/core/coins/coin_type';
import type { Failure } from '#/core/error/failures';
import type { TransferRequest } from '#/core/payments/transfer_request';
import type { UsdPrices } from '#/core/prices/price_service';
import type { SolanaPaySendOptions } from '#/core/wallet/chain_send_options';
import type { FeeRateEstimates } from '#/core/wallet/fee_rate_estimates';
import type { PoolName } from '#/core/wallet/pool_name';
import type { SendPrerequisite } from '#/core/wallet/send_prerequisite';
import { SendTerms } from '#/core/wallet/send_terms';
import type { SyncStatus } from '#/core/wallet/sync_status';

/**
 * "initial", "loadingBalances", "loadFailure": there is nothing to fill in yet. "validating": the review was asked for
 * and is being prepared. "submitting": the transfer goes out, and nobody can hold it any more.
 */
export type SendStatus =
  'initial' | 'loadingBalances' | 'loadFailure' | 'form' | 'validating' | 'review' | 'submitting' | 'success';

export type SendAmountError = 'empty' | 'invalid' | 'notPositive' | 'insufficientBalance' | 'insufficientFee';

export type SendAddressError = 'empty' | 'invalid' | 'gatewayDisabled' | 'legacyAddress';

/** "idle": the recipient is no alias. */
export type AliasResolveStatus = 'idle' | 'resolving' | 'resolved' | 'invalid';

/** "unknownNetwork": no wallet of the app can pay it. */
export type SendRequestNotice = 'wrongNetwork' | 'unknownNetwork' | 'unknownAsset';

/** Why there is no review yet. */
export type SendBlocker =
  | 'feeShortfall'
  | 'amountEmpty'
  | 'amountInvalid'
  | 'amountNotPositive'
  | 'insufficientBalance'
  | 'insufficientFee'
  | 'addressEmpty'
  | 'aliasUnresolved';

export type SendDenomination = 'crypto' | 'fiat';

export type FeeSpeed = keyof Pick<FeeRateEstimates, 'slow' | 'normal' | 'fast'>;

export interface SendFlow {
  readonly status: SendStatus;
  readonly coin: CoinType;
  /** What went wrong last, on the screen that shows now. */
  readonly failure: Failure | null;
  /** About a payment request that was scanned; `SendRequestNoticeShown` takes it away. */
  readonly requestNotice: SendRequestNotice | null;
  readonly syncStatus: SyncStatus;
  /** Once true it stays so. */
  readonly hasSyncedOnce: boolean;
}

export interface SendFunds {
  /** By asset id. */
  readonly balances: ReadonlyMap<string, AssetBalance>;
  readonly enabledAssetIds: ReadonlySet<string>;
  readonly usdPrices: UsdPrices;
  readonly usdPricesLoaded: boolean;
  /** Null where the user has no choice, or nobody could say yet. */
  readonly feeRates: FeeRateEstimates | null;
}

/** What the user has filled in. */
export interface SendInput {
  readonly asset: Asset;
  /** As typed: in the asset or in dollars. */
  readonly amountInput: string;
  readonly amountDenomination: SendDenomination;
  /** The amount is all there is, whatever that is by the time of the review. */
  readonly sendsAll: boolean;
  readonly amountError: SendAmountError | null;
  /** As typed: an address, or an alias after "@". */
  readonly destination: string;
  readonly addressError: SendAddressError | null;
  readonly aliasStatus: AliasResolveStatus;
  /** For the line below the recipient. */
  readonly aliasMessage: string;
  /** Without the "@". */
  readonly resolvedAliasName: string | null;
  readonly resolvedAliasAddress: string | null;
  readonly feeSpeed: FeeSpeed;
  readonly note: string;
  /** The note goes to the recipient too, as the transfer's comment. */
  readonly shareNoteOnChain: boolean;
  /** Of a Zcash transfer. */
  readonly memo: string;
  /** Somebody else who has this wallet can read its notes. */
  readonly sharedNotesEnabled: boolean;
  /** Zcash: funds that are not shielded may be spent too. */
  readonly includeTransparentFunds: boolean;
  /** What a payment request asks for when it is paid to this address. */
  readonly payRequest: { readonly address: string; readonly options: SolanaPaySendOptions } | null;
  /** What the last payment request has filled in; empty where it said nothing. */
  readonly requested: { readonly amountInput: string; readonly comment: string };
}

/** What is about to leave, and no more than that. Empty while the form shows. */
export interface SendReviewData {
  /** There from "review" to "success". */
  readonly request: TransferRequest | null;
  readonly sourcePools: readonly PoolName[];
  readonly feeCeilingAtomic: bigint | null;
  readonly sendTerms: SendTerms;
  readonly prerequisite: SendPrerequisite | null;
  /** The user is to decide about the prerequisite: its sheet shows. */
  readonly prerequisitePrompt: boolean;
  readonly fulfillingPrerequisite: boolean;
  /** The transfer is being built anew while its review shows. */
  readonly replanning: boolean;
}

export interface SendOutcome {
  /** Several are joined by ";". Read `txHashes`. */
  readonly txHash: string | null;
  readonly sentAt: Date | null;
  /** Null until the activity lists the transfer. */
  readonly confirmations: number | null;
  readonly confirmationsSampledAt: Date | null;
  /** The chain took it and undid it: nobody got anything. */
  readonly hasFailed: boolean;
}

/** For whatever leaves the review. */
export const emptyReview: SendReviewData = {
  request: null,
  sourcePools: [],
  feeCeilingAtomic: null,
  sendTerms: SendTerms.none,
  prerequisite: null,
  prerequisitePrompt: false,
  fulfillingPrerequisite: false,
  replanning: false,
};

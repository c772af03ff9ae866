import { chainCapabilities } from '#/config/chain_capabilities';
import { dollarTokenAssetId } from '#/config/deployment';
import type { Asset } from '#/core/assets/asset';
import type { AssetBalance } from '#/core/assets/asset_balance';
import { nativeAsset } from '#/core/assets/native_asset';
import { usdValueOf } from '#/core/assets/usd_value_of';
import { CoinType } from '#/core/coins/coin_type';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { CoinProtocol } from '#/core/money/coin_protocol';
import { networkFeeModel, stagesAtReview } from '#/core/money/network_fee_model';
import { usdToAtomic } from '#/core/money/usd_exchange';
import { isTransparentZcashAddress } from '#/core/payment_links/is_transparent_zcash_address';
import { clampZcashMemo } from '#/core/payment_links/zip321_memo';
import { knownFee } from '#/core/payments/known_fee';
import { settlementOf } from '#/core/sync/settlement_of';
import {
  FailedSyncStatus,
  ScanningSyncStatus,
  SyncedSyncStatus,
  SyncingSyncStatus,
} from '#/core/wallet/sync_status';
import { FormatException } from '#/toolkit/format_exception';
import { Value } from '#/toolkit/value';
import { selectableAssets } from '../domain/selectable_assets';
import { SendConfirmationProgress } from '../domain/send_confirmation_progress';
import {
  emptyReview,
  type SendAmountError,
  type SendBlocker,
  type SendFlow,
  type SendFunds,
  type SendInput,
  type SendOutcome,
  type SendReviewData,
} from './send_fields';

type SendFields = SendFlow & SendFunds & SendInput & SendReviewData & SendOutcome;
type Beginning = Pick<SendFields, 'coin' | 'asset' | 'amountDenomination' | 'syncStatus' | 'hasSyncedOnce'>;

/** All that the send screen shows. Amounts are in atomic units. */
export class SendState extends Value<SendFields> {
  static initial(beginning: Beginning): SendState {
    return new SendState({
      status: 'initial',
      failure: null,
      requestNotice: null,
      balances: new Map(),
      enabledAssetIds: new Set(),
      usdPrices: new Map(),
      usdPricesLoaded: false,
      feeRates: null,
      amountInput: '',
      sendsAll: false,
      amountError: null,
      destination: '',
      addressError: null,
      aliasStatus: 'idle',
      aliasMessage: '',
      resolvedAliasName: null,
      resolvedAliasAddress: null,
      feeSpeed: 'normal',
      note: '',
      shareNoteOnChain: false,
      memo: '',
      sharedNotesEnabled: false,
      includeTransparentFunds: false,
      payRequest: null,
      requested: { amountInput: '', comment: '' },
      txHash: null,
      sentAt: null,
      confirmations: null,
      confirmationsSampledAt: null,
      hasFailed: false,
      ...emptyReview,
      ...beginning,
    });
  }

  /** The screen waits for the wallet's first sync. */
  get shouldGateOnSync(): boolean {
    const hasEnded =
      this.syncStatus instanceof SyncedSyncStatus || this.syncStatus instanceof FailedSyncStatus;
    return !hasEnded && !this.hasSyncedOnce;
  }

  get selectableAssets(): readonly Asset[] {
    return selectableAssets(this);
  }

  /** Null when there is none, or what was typed is no amount. */
  get parsedAmount(): bigint | null {
    const { amountInput, asset, assetUsdPrice } = this;
    if (amountInput.trim() === '') {
      return null;
    }
    try {
      if (this.amountDenomination === 'crypto') {
        return AmountFormatter.parse(amountInput, asset);
      }
      return assetUsdPrice === null ? null : usdToAtomic(amountInput, assetUsdPrice, asset);
    } catch (error) {
      if (error instanceof FormatException) {
        return null;
      }
      throw error;
    }
  }

  get availableAtomic(): bigint {
    return this.balances.get(this.asset.id)?.unlocked ?? 0n;
  }

  /** Zero in wallets of other chains. */
  get zanoAvailableAtomic(): bigint {
    return this.balances.get(nativeAsset(CoinType.zano).id)?.unlocked ?? 0n;
  }

  /** As far as it's known before the review. */
  get feeAtomic(): bigint {
    return knownFee(this.coin);
  }

  /** Nothing can be sent, not even a token. */
  get lacksNativeForFee(): boolean {
    return this.zanoAvailableAtomic < this.feeAtomic;
  }

  /** Where the review builds the transfer, the fee is taken out of this then. */
  get maxSpendableAtomic(): bigint {
    const { asset, availableAtomic, coin } = this;
    if (this.usesStagedBuild || asset.id !== nativeAsset(coin).id) {
      return availableAtomic;
    }
    const rest = availableAtomic - CoinProtocol.maxFeeReserveAtomic(coin);
    return rest > 0n ? rest : 0n;
  }

  validateAmount(): SendAmountError | null {
    const { asset, availableAtomic, feeAtomic, parsedAmount, zanoAvailableAtomic } = this;
    if (this.amountInput.trim() === '') {
      return 'empty';
    }
    if (parsedAmount === null) {
      return 'invalid';
    }
    if (parsedAmount <= 0n) {
      return 'notPositive';
    }
    if (parsedAmount > availableAtomic) {
      return 'insufficientBalance';
    }
    const leavesAsZano = asset.id === nativeAsset(CoinType.zano).id ? parsedAmount : 0n;
    return leavesAsZano + feeAtomic > zanoAvailableAtomic ? 'insufficientFee' : null;
  }

  /** What there would be enough of if it weren't locked for some minutes, as the change of the last payment is. */
  get lockedShortage(): AssetBalance | null {
    const { asset, balances, coin, feeAtomic, lacksNativeForFee, parsedAmount } = this;
    const native = nativeAsset(coin);
    const missing = balances.get(lacksNativeForFee ? native.id : asset.id);
    const paysFee = missing?.asset.id === native.id;
    const needed = (lacksNativeForFee ? 0n : (parsedAmount ?? 0n)) + (paysFee ? feeAtomic : 0n);
    return missing && missing.unlocked < needed && needed <= missing.total ? missing : null;
  }

  get reviewBlocker(): SendBlocker | null {
    if (this.lacksNativeForFee) {
      return 'feeShortfall';
    }
    const amountError = this.validateAmount();
    if (amountError) {
      return amountBlockers[amountError];
    }
    if (this.destination.trim() === '') {
      return 'addressEmpty';
    }
    return this.aliasStatus === 'resolving' || this.aliasStatus === 'invalid' ? 'aliasUnresolved' : null;
  }

  get canReview(): boolean {
    return this.reviewBlocker === null && this.status !== 'validating';
  }

  /** No transfer can be built before the wallet has seen what is new on the chain. */
  get waitsForScan(): boolean {
    const isScanning =
      this.syncStatus instanceof SyncingSyncStatus || this.syncStatus instanceof ScanningSyncStatus;
    const { restoreScans } = chainCapabilities[this.coin.name];
    return this.status === 'validating' && this.usesStagedBuild && restoreScans && isScanning;
  }

  /** The user chooses how fast the transfer is to be, and pays for that. */
  get usesSelectedRate(): boolean {
    return networkFeeModel(this.coin) === 'userSelectedRate';
  }

  /** The review shows a transfer that is built already. */
  get usesStagedBuild(): boolean {
    return stagesAtReview(networkFeeModel(this.coin));
  }

  get selectedFeeRate(): number | null {
    return this.feeRates?.[this.feeSpeed] ?? null;
  }

  get supportsOnChainComment(): boolean {
    return chainCapabilities[this.coin.name].onChainComment;
  }

  /** The recipient gets a memo that is written for them. Elsewhere it is the note, if the user shares it. */
  get usesMemoField(): boolean {
    return this.supportsOnChainComment && this.offersTransparentFunds;
  }

  get destinationAcceptsComment(): boolean {
    const { destination, request, resolvedAliasAddress } = this;
    const address = request?.destination ?? resolvedAliasAddress ?? destination;
    const isTransparent = this.offersTransparentFunds && isTransparentZcashAddress(address.trim());
    return this.supportsOnChainComment && !isTransparent;
  }

  /** What the recipient gets to read. */
  get onChainComment(): string {
    if (!this.destinationAcceptsComment) {
      return '';
    }
    if (this.usesMemoField) {
      return clampZcashMemo(this.memo.trim());
    }
    return this.shareNoteOnChain ? this.note.trim() : '';
  }

  get noteWentOnChain(): boolean {
    return !this.usesMemoField && this.onChainComment !== '';
  }

  get offersTransparentFunds(): boolean {
    return chainCapabilities[this.coin.name].shieldedPools;
  }

  /** Dollars for a whole unit. */
  get assetUsdPrice(): number | null {
    return this.asset.id === dollarTokenAssetId ? 1 : this.usdPrices.get(this.asset.id) || null;
  }

  /** The dollar token is worth what it says, so it has no other unit. */
  get canDenominateInFiat(): boolean {
    return this.asset.id !== dollarTokenAssetId && this.assetUsdPrice !== null;
  }

  /** There may yet be a price: keep room for the switch to dollars. */
  get fiatTogglePending(): boolean {
    return this.asset.id !== dollarTokenAssetId && !this.usdPricesLoaded;
  }

  get amountUsdValue(): number | null {
    const { asset, parsedAmount: total, usdPrices } = this;
    return total !== null && total > 0n ? usdValueOf({ asset, total }, usdPrices) : null;
  }

  get requestUsdValue(): number | null {
    const { request, usdPrices } = this;
    return request && usdValueOf({ asset: request.asset, total: request.amount }, usdPrices);
  }

  get txHashes(): readonly string[] {
    return (this.txHash ?? '')
      .split(';')
      .map((hash) => hash.trim())
      .filter((hash) => hash !== '');
  }

  get primaryTxHash(): string | null {
    return this.txHashes[0] ?? null;
  }

  get confirmationProgress(): SendConfirmationProgress | null {
    const { coin, confirmations, confirmationsSampledAt: sampledAt } = this;
    if (confirmations === null || sampledAt === null) {
      return null;
    }
    const { finalAt: target, secondsPerBlock } = settlementOf(coin);
    return new SendConfirmationProgress({ confirmations, target, sampledAt, secondsPerBlock });
  }
}

const amountBlockers: Record<SendAmountError, SendBlocker> = {
  empty: 'amountEmpty',
  invalid: 'amountInvalid',
  notPositive: 'amountNotPositive',
  insufficientBalance: 'insufficientBalance',
  insufficientFee: 'insufficientFee',
};

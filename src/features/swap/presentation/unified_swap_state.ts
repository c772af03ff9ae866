import { dollarTokenAssetId } from '#/config/deployment';
import { nativeAsset } from '#/core/assets/native_asset';
import { usdValueOf } from '#/core/assets/usd_value_of';
import { CoinType } from '#/core/coins/coin_type';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { amountText } from '#/core/money/amount_text';
import { CoinProtocol } from '#/core/money/coin_protocol';
import { usdToAtomic } from '#/core/money/usd_exchange';
import { CuratedSwapAssets } from '#/core/swaps/curated_swap_assets';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { SwapDirection } from '#/core/swaps/swap_direction';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { SwapRoute } from '#/core/swaps/swap_route';
import { FailedSyncStatus, NotConnectedSyncStatus, SyncedSyncStatus } from '#/core/wallet/sync_status';
import { FormatException } from '#/toolkit/format_exception';
import { Value } from '#/toolkit/value';
import { TindralDollarBridge } from '../domain/bridge/tindral_dollar_bridge';
import { SwapDepositAmountChangedFailure } from '../domain/orders/swap_deposit_amount_changed_failure';
import { SwapOrderClosedFailure } from '../domain/orders/swap_order_closed_failure';
import { SwapQuoteExpiredFailure } from '../domain/orders/swap_quote_expired_failure';
import { ProviderQuote } from '../domain/quotes/provider_quote';
import { bridgeProviderId } from '../domain/swap_provider';
import { SwapProviderRules } from '../domain/swap_provider_rules';
import { noQuotes, noRecipients, type UnifiedSwapFields } from './unified_swap_fields';

/** From this part of the amount on, the deposit's network fee is pointed out. */
const highFeeShare = 0.1;

/** After them the same order can't be paid as it was reviewed. */
const finalFailures = [SwapDepositAmountChangedFailure, SwapOrderClosedFailure, SwapQuoteExpiredFailure];

/** All that the swap screen shows, and the rules by which it goes on. Amounts are in atomic units. */
export class UnifiedSwapState extends Value<UnifiedSwapFields> {
  static initial(coin: CoinType): UnifiedSwapState {
    const from = CuratedSwapAssets.defaultFor(coin);
    const usual = CuratedSwapAssets.defaultFor(CoinType.bitcoin);
    return new UnifiedSwapState({
      status: 'initial',
      coin,
      from,
      to: from.key === usual.key ? CuratedSwapAssets.defaultFor(CoinType.ethereum) : usual,
      walletAddress: '',
      unlockedBalances: new Map(),
      totalBalances: new Map(),
      usdPrices: new Map(),
      catalogue: [],
      syncStatus: NotConnectedSyncStatus.instance,
      amountText: '',
      amountSide: 'send',
      amountDenomination: 'crypto',
      rateType: 'float',
      quoting: false,
      failure: null,
      order: null,
      deposit: { kind: 'unsent', txId: '' },
      isResumed: false,
      isOrderStale: false,
      isMadeHere: true,
      nativeTxId: '',
      ...noQuotes,
      ...noRecipients,
    });
  }

  // Ways

  get selectedQuote(): ProviderQuote | null {
    return ProviderQuote.select(this.selectedProviderId ?? '', this.quotes);
  }

  get route(): SwapRoute {
    return SwapRoute.routeFor(this.from, this.to, this.coin);
  }

  get direction(): SwapDirection {
    return SwapDirection.directionFor(this.from, this.coin);
  }

  /** A provider swaps what somebody pays from elsewhere into this wallet. */
  get isPaidFromOutside(): boolean {
    return this.route === 'cross' && this.direction === 'onboard';
  }

  /** A provider swaps what this wallet pays, and the coins go to an address that the user names. */
  get paysOut(): boolean {
    return this.route === 'cross' && this.direction === 'offboard';
  }

  get showsRateToggle(): boolean {
    return this.route === 'cross';
  }

  get isFloatingRate(): boolean {
    return this.rateType === 'float';
  }

  get canTypeReceive(): boolean {
    return this.showsRateToggle && !this.isFloatingRate;
  }

  /** Balances and limits count only once the wallet has looked, or has given up. */
  get isSyncSettled(): boolean {
    return this.syncStatus instanceof SyncedSyncStatus || this.syncStatus instanceof FailedSyncStatus;
  }

  /** The user has confirmed, and the money may be leaving at this moment: nothing leads away from here. */
  get isUnderWay(): boolean {
    return ['confirming', 'creating', 'depositing'].includes(this.status);
  }

  // Amounts

  /** How many decimals can be typed. */
  get typingDecimals(): number {
    if (this.amountSide === 'receive') {
      return swapFormattingAsset(this.to).decimals;
    }
    return this.amountDenomination === 'fiat' ? 2 : swapFormattingAsset(this.from).decimals;
  }

  /** Of the typed side. Null when there is none, or what was typed is no amount. */
  get typedAtomic(): bigint | null {
    const { amountSide, amountText, from, fromUsdPrice, to } = this;
    if (amountText.trim() === '') {
      return null;
    }
    try {
      if (amountSide === 'receive' || this.amountDenomination === 'crypto') {
        return AmountFormatter.parse(amountText, swapFormattingAsset(amountSide === 'receive' ? to : from));
      }
      const amount = fromUsdPrice ? usdToAtomic(amountText, fromUsdPrice, swapFormattingAsset(from)) : null;
      return amount !== null && amount >= 0n ? amount : null;
    } catch (error) {
      if (error instanceof FormatException) {
        return null;
      }
      throw error;
    }
  }

  /** What is paid. */
  get amountAtomic(): bigint | null {
    const { typedAtomic } = this;
    return this.amountSide === 'send' || typedAtomic === null
      ? typedAtomic
      : (this.selectedQuote?.amountFrom ?? null);
  }

  get sendBalanceAtomic(): bigint | null {
    return this.unlockedBalances.get(swapFormattingAsset(this.from).id) ?? null;
  }

  /** Without the fee, where that is known beforehand. */
  get maxSpendableAtomic(): bigint | null {
    const { coin, from, sendBalanceAtomic: balance } = this;
    if (balance === null || swapFormattingAsset(from).id !== nativeAsset(coin).id) {
      return balance;
    }
    const rest = balance - CoinProtocol.maxFeeReserveAtomic(coin);
    return rest > 0n ? rest : 0n;
  }

  get insufficientBalance(): boolean {
    const { amountAtomic, sendBalanceAtomic } = this;
    return (
      this.isSyncSettled &&
      amountAtomic !== null &&
      sendBalanceAtomic !== null &&
      amountAtomic > sendBalanceAtomic
    );
  }

  /** What can be paid: at the chosen provider or, where none makes an offer, at any of them. 0: nobody says. */
  get payLimits(): { readonly min: bigint; readonly max: bigint } {
    const { quotes, selectedQuote } = this;
    const asked = selectedQuote ? [selectedQuote] : quotes.filter((quote) => !quote.unsupportedRateType);
    const named = (limit: 'min' | 'max') =>
      asked
        .map((quote) => quote[limit] ?? 0n)
        .filter((amount) => amount > 0n)
        .toSorted((a, b) => Number(a > b) - Number(a < b));
    return { min: named('min')[0] ?? 0n, max: named('max').at(-1) ?? 0n };
  }

  get amountBelowMin(): boolean {
    const { min } = this.payLimits;
    return this.amountAtomic !== null && this.amountAtomic < min;
  }

  get amountAboveMax(): boolean {
    const { max } = this.payLimits;
    return this.amountAtomic !== null && max > 0n && this.amountAtomic > max;
  }

  /** A Zano wallet that pays with a token and has too little ZANO for the fee. */
  get lacksNativeForFee(): boolean {
    const { coin, direction, from, totalBalances } = this;
    const zano = nativeAsset(CoinType.zano);
    if (!this.isSyncSettled || direction !== 'offboard' || coin !== CoinType.zano) {
      return false;
    }
    const total = totalBalances.get(zano.id) ?? null;
    const isToken = swapFormattingAsset(from).id !== zano.id;
    return isToken && total !== null && total < CoinProtocol.maxFeeReserveAtomic(coin);
  }

  // Payout and refund

  get refundRequired(): boolean {
    return this.isPaidFromOutside && (this.selectedQuote?.requiresRefundAddress ?? false);
  }

  get refundNeedsTransparentZcash(): boolean {
    const { from, refundAddress, selectedQuote } = this;
    return this.isPaidFromOutside && isRefusedZcash(selectedQuote, from, refundAddress);
  }

  get refundValid(): boolean {
    return this.refundAddress.trim() === ''
      ? !this.refundRequired
      : !this.refundNeedsTransparentZcash && this.refundAddressOk !== false;
  }

  get destinationNeedsTransparentZcash(): boolean {
    const { destinationAddress, selectedQuote, to } = this;
    return this.paysOut && isRefusedZcash(selectedQuote, to, destinationAddress);
  }

  get payoutMemoSupported(): boolean {
    return SwapProviderRules.acceptsPayoutMemo(this.selectedQuote?.provider ?? '');
  }

  get memoRequired(): boolean {
    return this.to.memoRequired && this.payoutMemoSupported;
  }

  /** The provider can't pay out to an address that needs a memo. */
  get payoutMemoUnsupported(): boolean {
    return this.paysOut && this.to.memoRequired && !this.payoutMemoSupported;
  }

  get destinationValid(): boolean {
    if (!this.paysOut) {
      return true;
    }
    const { destinationAddress, destinationAddressOk, destinationMemo } = this;
    return (
      destinationAddress.trim() !== '' &&
      destinationAddressOk !== false &&
      !this.destinationNeedsTransparentZcash &&
      !(this.memoRequired && destinationMemo.trim() === '')
    );
  }

  // Going on

  get hasUsableQuote(): boolean {
    return this.quotes.some(({ isUsable }) => isUsable);
  }

  /** The quotes were made for what stands in the form now. */
  get hasCurrentQuotes(): boolean {
    return !this.quoting && this.quotedAmount !== null && this.quotedAmount === this.typedAtomic;
  }

  get canConfirm(): boolean {
    return (
      this.isSyncSettled &&
      this.hasCurrentQuotes &&
      this.amountAtomic !== null &&
      this.selectedQuote !== null &&
      this.destinationValid &&
      this.refundValid &&
      !this.amountBelowMin &&
      !this.amountAboveMax &&
      !this.insufficientBalance &&
      !this.lacksNativeForFee
    );
  }

  // Dollars

  /** For a whole unit. */
  get fromUsdPrice(): number | null {
    const { id } = swapFormattingAsset(this.from);
    return id === dollarTokenAssetId ? 1 : (this.usdPrices.get(id) ?? null);
  }

  get canDenominateInFiat(): boolean {
    return this.fromUsdPrice !== null;
  }

  usdValueOf(amount: bigint | null, asset: SwapAsset): number | null {
    return amount !== null && amount > 0n
      ? usdValueOf({ asset: swapFormattingAsset(asset), total: amount }, this.usdPrices)
      : null;
  }

  get fromUsdValue(): number | null {
    return this.usdValueOf(this.amountAtomic, this.from);
  }

  get toUsdValue(): number | null {
    return this.usdValueOf(this.selectedQuote?.amountTo ?? null, this.to);
  }

  /** Behind an amount that was typed in dollars. */
  get fromCryptoAtomic(): bigint | null {
    const { amountAtomic, amountDenomination } = this;
    return amountDenomination === 'fiat' && amountAtomic !== null && amountAtomic > 0n ? amountAtomic : null;
  }

  // What the wallet's own deposit costs

  get depositFeeAtomic(): bigint | null {
    const fee = this.selectedQuote?.depositFee ?? 0n;
    return fee > 0n ? fee : null;
  }

  get depositFeeUsd(): number | null {
    const { coin, depositFeeAtomic, usdPrices } = this;
    const asset = nativeAsset(coin);
    return depositFeeAtomic === null ? null : usdValueOf({ asset, total: depositFeeAtomic }, usdPrices);
  }

  get depositFeeShare(): number | null {
    const { depositFeeUsd, fromUsdValue } = this;
    return depositFeeUsd !== null && fromUsdValue !== null && fromUsdValue > 0
      ? depositFeeUsd / fromUsdValue
      : null;
  }

  get depositFeeIsHigh(): boolean {
    return (this.depositFeeShare ?? 0) >= highFeeShare;
  }

  /** Rounded up: "13.5 TRX". */
  get depositFeeFigure(): string | null {
    const { depositFeeAtomic: fee } = this;
    const native = nativeAsset(this.coin);
    if (fee === null) {
      return null;
    }
    const step = 10n ** BigInt(Math.max(0, native.decimals - 1));
    const rounded = ((fee + step - 1n) / step) * step;
    return amountText(rounded, native, { displayDecimals: 1 });
  }

  // What follows the confirmation

  /** The wallet pays into the bridge's contracts, which takes minutes. */
  get isInboundBridgeDeposit(): boolean {
    return (
      this.selectedQuote?.provider === bridgeProviderId &&
      TindralDollarBridge.depositRouteFor(this.from, this.to) !== null
    );
  }

  /** Of the wallet's own payment. Empty: it isn't with the network, as far as anybody knows. */
  get depositTxId(): string {
    return this.deposit.kind === 'sent' ? this.deposit.txId : '';
  }

  /** The wallet may have paid, and the provider hasn't seen it. */
  get isDepositInDoubt(): boolean {
    const { deposit, direction, order, status } = this;
    const isWaiting = status === 'monitoring' && order?.status === 'waiting';
    return isWaiting && direction === 'offboard' && deposit.kind === 'leaving';
  }

  get canAcceptDepositAmount(): boolean {
    const { failure, order, status } = this;
    return (
      status === 'depositFailed' &&
      failure instanceof SwapDepositAmountChangedFailure &&
      failure.canBeAgreedTo &&
      order?.amount === failure.orderAmount &&
      order.depositExtraId.trim() === ''
    );
  }

  get canRetryDeposit(): boolean {
    const { failure, order, status } = this;
    return (
      status === 'depositFailed' &&
      order?.depositExtraId.trim() === '' &&
      order.depositAddress !== '' &&
      (order.amount !== null || !this.isResumed) &&
      !finalFailures.some((kind) => failure instanceof kind)
    );
  }

  /** Whether the deposit's address may be shown: its provider has named it, and pays out to this wallet. */
  get canBePaidFromOutside(): boolean {
    const { isMadeHere, isOrderStale, order, walletAddress } = this;
    // Its order may be over by now: nobody pays before that is known.
    if (!order || isOrderStale || order.depositAddress === '') {
      return false;
    }
    // Services may write the same address in other letters.
    return isMadeHere || order.payoutAddress.toLowerCase() === walletAddress.toLowerCase();
  }

  /** "Cancel", while the order is followed: somebody else was to pay it. What this wallet has sent can't be called off. */
  get canCancelOrder(): boolean {
    const { direction, order, status } = this;
    return status === 'monitoring' && order?.status === 'waiting' && direction === 'onboard';
  }

  /** "New swap", while the order is followed: some never end, and stay open in the history. */
  get canLeaveOrder(): boolean {
    const { order, status } = this;
    return (
      status === 'monitoring' &&
      order !== null &&
      !SwapOrderStatus.isTerminal(order.status) &&
      this.isResumed &&
      !this.canCancelOrder
    );
  }

  /** Others have the same ticker on another network. */
  namesNetwork(asset: SwapAsset): boolean {
    if (asset.ticker.toUpperCase() === asset.network.toUpperCase()) {
      return false;
    }
    const ticker = asset.displayTicker.toUpperCase();
    const isNamesake = ({ displayTicker }: SwapAsset) => displayTicker.toUpperCase() === ticker;
    const keys = [...CuratedSwapAssets.all, ...this.catalogue].filter(isNamesake).map(({ key }) => key);
    return new Set(keys).size > 1;
  }
}

/** The provider only knows transparent addresses, and this is another one. */
function isRefusedZcash(quote: ProviderQuote | null, { ticker }: SwapAsset, address: string): boolean {
  return (
    ticker.toUpperCase() === 'ZEC' &&
    SwapProviderRules.requiresTransparentZcash(quote?.provider ?? '') &&
    address.trim() !== '' &&
    !SwapProviderRules.isTransparentZcashAddress(address)
  );
}

/*
 * Turns what the user types and picks into changes of the swap's state, then asks for quotes, and
 * for prices too when the pair changes. The amount text belongs to one side and one unit, so a
 * switch of asset, side, rate or unit has to carry it over, convert it or clear it. Methods that
 * wait for a maximum or an address check look at the state again before they write, so a late
 * answer doesn't replace newer input.
 */
import { nativeAsset } from '#/core/assets/native_asset';
import { AmountFormatter } from '#/core/money/amount_formatter';
import { CoinProtocol } from '#/core/money/coin_protocol';
import { atomicToSpendableUsd, atomicToUsd } from '#/core/money/usd_exchange';
import { settings } from '#/core/preferences/settings';
import type { AppPreferences } from '#/core/preferences/stored_keys';
import type { SwapAsset } from '#/core/swaps/swap_asset';
import { swapFormattingAsset } from '#/core/swaps/swap_formatting_asset';
import { AppLogger } from '#/core/utils/logger';
import { capabilityOf } from '#/core/wallet/capability_of';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { TindralDollarBridge } from '../../domain/bridge/tindral_dollar_bridge';
import { maxFeeReserve } from '../../domain/fees/max_fee_reserve';
import { SwapPairConstraint } from '../../domain/native/swap_pair_constraint';
import { SwapAddressValidator } from '../../domain/swap_address_validator';
import {
  noQuotes,
  noRecipients,
  type SwapAmountSide,
  type SwapDenomination,
  type SwapRateType,
} from '../unified_swap_fields';
import type { UnifiedSwapState } from '../unified_swap_state';
import type { SwapScope } from './swap_scope';

interface SwapInputsParts {
  readonly preferences: AppPreferences;
  readonly wallet: WalletBase;
  /** From now on the kind of rate is the user's choice. */
  readonly keepRateType: () => void;
  readonly requestQuotes: () => void;
  readonly requestPrices: () => void;
}

/** What the user fills in. */
export class SwapInputs {
  readonly #parts: SwapInputsParts;

  constructor(parts: SwapInputsParts) {
    this.#parts = parts;
  }

  selectAsset(swap: SwapScope, asset: SwapAsset, isFrom: boolean): void {
    const { coin, from, to } = swap.state;
    // The asset just picked stays, and the opposite side is the one that gives way if the two
    // don't go together.
    const sides = isFrom
      ? { from: asset, to: SwapPairConstraint.snap(to, asset, coin) }
      : { from: SwapPairConstraint.snap(from, asset, coin), to: asset };
    const next = inKnownUnit(swap.state.copyWith(sides));
    // An amount to send keeps its digits. An amount to receive keeps them only while the asset
    // received is the same and can still be typed, or 25 of one asset would turn into 25 of
    // another.
    if (next.amountSide === 'send' || (next.canTypeReceive && next.to.key === to.key)) {
      this.#changePair(swap, next);
    } else {
      const amountSide = next.canTypeReceive ? 'receive' : 'send';
      this.#changePair(swap, next.copyWith({ amountSide, amountText: '' }));
    }
  }

  /** The same digits stand for the other asset then. */
  flip(swap: SwapScope): void {
    const { from, to } = swap.state;
    // The side is 'send' afterwards: 5 typed as received of the old `to` becomes 5 of that same
    // asset to pay.
    this.#changePair(swap, inKnownUnit(swap.state.copyWith({ from: to, to: from, amountSide: 'send' })));
  }

  changeAmount(swap: SwapScope, amountText: string): void {
    const isReceived = swap.state.amountSide === 'receive';
    // Quotes for an earlier amount to receive don't fit the new one, so they go at once. For an
    // amount to send they are left to the request below.
    swap.change({ amountText, ...(isReceived && { quotes: [], nativeQuote: null }) });
    this.#parts.requestQuotes();
  }

  changeSide(swap: SwapScope, side: SwapAmountSide): void {
    const { amountSide, canTypeReceive, selectedQuote, to } = swap.state;
    if (side === amountSide || (side === 'receive' && !canTypeReceive)) {
      return;
    }
    if (side === 'send') {
      swap.change(paying(swap.state));
    } else {
      this.#parts.keepRateType();
      // Starts from what the selected quote would bring, or from an empty field without one.
      const amountText = textOf(selectedQuote?.amountTo ?? null, to);
      // The amount to receive is typed in the asset itself, and denominate() refuses to change
      // that.
      swap.change({ ...noAnswer, amountSide: side, amountDenomination: 'crypto', amountText });
    }
    this.#parts.requestQuotes();
  }

  async fillMaximum(swap: SwapScope): Promise<void> {
    const before = swap.state;
    const max = await this.#maximumOf(before);
    const { amountDenomination, from, fromUsdPrice } = swap.state;
    // Drops a maximum that came too late, for instance after the user typed on, and one of zero or
    // less, which a reserve above the balance gives.
    if (max === null || max <= 0n || !isUntouched(before, swap.state)) {
      return;
    }
    // Rounded down in dollars, since rounding up could stand for more than can be spent.
    const amountText =
      amountDenomination === 'fiat' && fromUsdPrice
        ? atomicToUsd(max, fromUsdPrice, swapFormattingAsset(from), 'down')
        : textOf(max, from);
    // The text has to come after paying(), which may bring an amount of its own.
    swap.change({ ...paying(swap.state), amountText });
    this.#parts.requestQuotes();
  }

  changeRateType(swap: SwapScope, rateType: SwapRateType): void {
    if (rateType === swap.state.rateType) {
      return;
    }
    this.#parts.keepRateType();
    this.#keep(settings.swapRate.write(this.#parts.preferences, rateType));
    // With a floating rate the amount to send is what counts, so a typed amount to receive is
    // replaced by what it costs. A fixed rate leaves the side alone.
    swap.change({ ...(rateType === 'float' && paying(swap.state)), rateType });
    this.#parts.requestQuotes();
  }

  denominate(swap: SwapScope, denomination: SwapDenomination): void {
    const { amountDenomination, amountSide, canDenominateInFiat } = swap.state;
    if (
      denomination === amountDenomination ||
      (denomination === 'fiat' && !canDenominateInFiat) ||
      amountSide === 'receive'
    ) {
      return;
    }
    this.#keep(settings.swapUnit.write(this.#parts.preferences, denomination));
    // Converted from the state as it is before the change, while text and unit still belong
    // together.
    swap.change({ amountDenomination: denomination, amountText: amountIn(denomination, swap.state) });
    this.#parts.requestQuotes();
  }

  async changeDestination(swap: SwapScope, destinationAddress: string): Promise<void> {
    swap.change({ destinationAddress, destinationAddressOk: unread(swap.state.destinationAddressOk) });
    const { to } = swap.state;
    const destinationAddressOk = await check(to, destinationAddress);
    const { state } = swap;
    // Typing "ab" and then "abc" starts two checks. The answer for "ab" no longer matches the
    // field and is dropped, as is one for an asset that was changed meanwhile.
    if (state.destinationAddress === destinationAddress && state.to.key === to.key) {
      swap.change({ destinationAddressOk });
    }
  }

  async changeRefund(swap: SwapScope, refundAddress: string): Promise<void> {
    swap.change({ refundAddress, refundAddressOk: unread(swap.state.refundAddressOk) });
    // A refund comes back in the asset that was sent, so this address is checked against `from`.
    const { from } = swap.state;
    const refundAddressOk = await check(from, refundAddress);
    const { state } = swap;
    if (state.refundAddress === refundAddress && state.from.key === from.key) {
      swap.change({ refundAddressOk });
    }
  }

  #changePair(
    swap: SwapScope,
    { amountDenomination, amountSide, amountText, from, to }: UnifiedSwapState,
  ): void {
    // Quotes and recipients belong to the old pair: an address that fits one asset needn't fit the
    // next.
    swap.change({ from, to, amountDenomination, amountSide, amountText, ...noQuotes, ...noRecipients });
    this.#parts.requestQuotes();
    this.#parts.requestPrices();
  }

  /** Null: not known. */
  async #maximumOf(state: UnifiedSwapState): Promise<bigint | null> {
    const { coin, from, maxSpendableAtomic: most, sendBalanceAtomic: balance, to } = state;
    const isNative = swapFormattingAsset(from).id === nativeAsset(coin).id;
    // The reserve is worked out here only for the coin's native asset with a known balance above
    // zero, and only if the protocol states no reserve of its own. Otherwise the state's maximum
    // holds, which can be null.
    if (!isNative || !balance || CoinProtocol.maxFeeReserveAtomic(coin) > 0n) {
      return most;
    }
    const whole = {
      balance,
      coin,
      ownAddress: state.walletAddress,
      bridgeDeposit: TindralDollarBridge.depositRouteFor(from, to) !== null,
    };
    const ratePriced = capabilityOf(this.#parts.wallet, 'RatePricedEngineOps');
    // A balance of 100 with a reserve of 3 gives 97. A reserve of 120 gives -20, which
    // fillMaximum() ignores.
    return balance - (await maxFeeReserve({ ...whole, ratePriced }));
  }

  /** A choice that can't be stored counts all the same. */
  #keep(write: Promise<void>): void {
    // Nobody awaits the write, so a rejection has to be caught here or it would go unhandled.
    write.catch((error) => AppLogger.w(`Swap: a choice was not stored: ${error}`));
  }
}

const noAnswer = { quotes: [], nativeQuote: null, quoteError: null } as const;

/**
 * The balance is compared too, because the maximum was worked out from it.
 */
function isUntouched(before: UnifiedSwapState, now: UnifiedSwapState): boolean {
  return (
    now.status === 'form' &&
    now.from.key === before.from.key &&
    now.sendBalanceAtomic === before.sendBalanceAtomic &&
    now.amountText === before.amountText &&
    now.amountSide === before.amountSide &&
    now.amountDenomination === before.amountDenomination
  );
}

/** The same swap, told by what is paid. */
function paying(state: UnifiedSwapState): Partial<UnifiedSwapState> {
  // While the receive side is typed, `amountAtomic` is the amount to pay, so it can be written in
  // units of `from`. On the send side the empty object leaves text and quotes untouched.
  return state.amountSide === 'send'
    ? {}
    : { ...noAnswer, amountSide: 'send', amountText: textOf(state.amountAtomic, state.from) };
}

/** Dollars mean nothing for an asset without a price, and must not become as many units of it. */
export function inKnownUnit(state: UnifiedSwapState): UnifiedSwapState {
  // Cleared rather than converted, as there is no price to convert with.
  return state.amountDenomination === 'fiat' && !state.canDenominateInFiat
    ? state.copyWith({ amountDenomination: 'crypto', amountText: '' })
    : state;
}

function textOf(amount: bigint | null, asset: SwapAsset): string {
  // Unknown and zero both give an empty field, not a "0" the user has to delete.
  return amount !== null && amount > 0n ? AmountFormatter.format(amount, swapFormattingAsset(asset)) : '';
}

function amountIn(denomination: SwapDenomination, state: UnifiedSwapState): string {
  const { amountAtomic: amount, from, fromUsdPrice: price, maxSpendableAtomic } = state;
  // Without an amount or a price there is nothing to show in dollars, so the field is emptied.
  if (denomination === 'crypto' || amount === null || amount <= 0n || !price) {
    return denomination === 'crypto' ? textOf(amount, from) : '';
  }
  return atomicToSpendableUsd(amount, maxSpendableAtomic ?? amount, price, swapFormattingAsset(from));
}

/**
 * A wrong address stays wrong until the next letter has been looked at. Else the button could be pressed for a moment, and
 * screen readers would hear with each letter that it can't.
 */
const unread = (wasOk: boolean | null): false | null => (wasOk === false ? false : null);

async function check({ network, ticker }: SwapAsset, address: string): Promise<boolean | null> {
  // An empty field is neither right nor wrong, so clearing it also lifts an earlier false. Spaces
  // around an address don't count against it.
  return address.trim() === '' ? null : SwapAddressValidator.validate(ticker, address.trim(), network);
}

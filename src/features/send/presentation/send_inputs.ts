/*
 * Turns edits of the send form into changes of the state that the SendScope holds. Edits run
 * through one private step, which restarts the staged transfer, clears the review and earlier
 * errors, and lays the edit's own fields on top. A destination that names an alias may take two
 * changes: a resolving one at once, and the outcome when the lookup answers. The functions below
 * the class work out field values from a given state and write nothing themselves, so the exported
 * ones can apply the same rules for units, maximum amounts and aliases elsewhere.
 */
import { dollarTokenAssetId } from '#/config/deployment';
import { isResolvableAlias, normalizeAlias } from '#/core/address/alias_format';
import { canonicalBitcoinCashAddress } from '#/core/address/codecs/canonical_bitcoin_cash_address';
import type { AliasResolution } from '#/core/aliases/alias_service';
import type { Asset } from '#/core/assets/asset';
import { CoinType } from '#/core/coins/coin_type';
import { atomicToDecimal } from '#/core/money/atomic_to_decimal';
import { atomicToSpendableUsd, atomicToUsd } from '#/core/money/usd_exchange';
import { settings } from '#/core/preferences/settings';
import type { AppPreferences } from '#/core/preferences/stored_keys';
import type { UsdPrices } from '#/core/prices/price_service';
import { AppLogger } from '#/core/utils/logger';
import { AliasMessages } from '#/l10n/alias_messages';
import { SendMessages } from '#/l10n/send_messages';
import type { AliasLookup } from '../domain/alias_lookup';
import type { StagedTransfer } from '../domain/staged_transfer';
import { emptyReview, type FeeSpeed, type SendDenomination } from './send_fields';
import type { SendScope } from './send_scope';
import type { SendState } from './send_state';

interface SendInputsParts {
  /**
   * The type is narrowed to restart, so nothing in the class can reach the transfer's other
   * members.
   */
  readonly staged: Pick<StagedTransfer, 'restart'>;
  readonly aliases: AliasLookup;
  readonly preferences: AppPreferences;
}

/** What the user fills in. Whatever changes takes the review away, and the transfer that was built for it. */
export class SendInputs {
  readonly #parts: SendInputsParts;

  constructor(parts: SendInputsParts) {
    this.#parts = parts;
  }

  selectAsset(send: SendScope, asset: Asset): void {
    // The unit is judged on a copy that already holds the new asset. Judged on the present state,
    // the old asset would decide whether a dollar amount may stay.
    const input = inKnownUnit(send.state.copyWith({ asset }));
    this.#edit(send, { asset, ...input, ...notAll(send.state), addressError: null });
  }

  changeAmount(
    send: SendScope,
    amountInput: string,
    amountDenomination: SendDenomination = send.state.amountDenomination,
  ): void {
    this.#edit(send, { amountInput, amountDenomination, ...notAll(send.state) });
  }

  fillMaximum(send: SendScope): void {
    const { offersTransparentFunds } = send.state;
    // The amount is also marked as everything, because its digits may not say so exactly: in
    // dollars they are rounded down.
    this.#edit(send, {
      ...allThereIs(send.state),
      sendsAll: true,
      includeTransparentFunds: offersTransparentFunds,
    });
  }

  denominate(send: SendScope, denomination: SendDenomination): void {
    const { state } = send;
    if (
      denomination === state.amountDenomination ||
      (denomination === 'fiat' && !state.canDenominateInFiat)
    ) {
      return;
    }
    // The write isn't awaited, so a failure to store the preference is only logged and the form
    // still switches its unit.
    settings.sendUnit
      .write(this.#parts.preferences, denomination)
      .catch((error) => AppLogger.w(`Send: the unit of the amount was not stored: ${error}`));
    // The amount is converted from the state before the switch, where the typed text is still read
    // in its old unit. Unlike a typed amount, this leaves sendsAll and the transparent funds as
    // they are, since only the notation changes.
    this.#edit(send, { amountInput: amountIn(denomination, state), amountDenomination: denomination });
  }

  changeFeeSpeed(send: SendScope, feeSpeed: FeeSpeed): void {
    // Choosing the present speed again must not reach the edit step, which would throw away a
    // review that still holds.
    if (feeSpeed !== send.state.feeSpeed) {
      this.#edit(send, { feeSpeed });
    }
  }

  async changeDestination(send: SendScope, destination: string): Promise<void> {
    const { aliases } = this.#parts;
    // The earlier lookup is given up before any branch, because a plain address or a malformed
    // alias also replaces the text it was for.
    aliases.abandon();
    if (!destination.trimStart().startsWith('@')) {
      const address = canonicalAddress(destination, send.state.coin);
      this.#edit(send, { destination: address, addressError: null, ...noAlias });
      return;
    }
    const alias = normalizeAlias(destination);
    if (!isResolvableAlias(alias)) {
      const message = alias === '' ? SendMessages.aliasEmpty : AliasMessages.malformed;
      this.#edit(send, { destination, addressError: null, ...invalidAlias(message) });
      return;
    }
    const knownAddress = aliases.knownAddress(alias);
    // An address that is already known is filled in at once, without a resolving state in between.
    if (knownAddress !== null) {
      this.#edit(send, { destination, addressError: null, ...resolvedAlias(alias, knownAddress) });
      return;
    }
    const aliasMessage = SendMessages.aliasResolving(alias);
    // The status and message must follow noAlias, which would otherwise set them back to idle and
    // empty. It is spread to drop the name and address of the previous alias, so they can't stand
    // beside the new text.
    this.#edit(send, { destination, addressError: null, ...noAlias, aliasStatus: 'resolving', aliasMessage });
    const resolution = await aliases.find(alias);
    if (resolution) {
      // The answer bypasses the edit step and sets only the four alias fields. An amount typed
      // during the wait stays, and the staged transfer isn't restarted a second time.
      send.change(aliasFieldsOf(alias, resolution));
    }
  }

  /** An alias that nobody could be asked about is looked up once more. */
  async retryAlias(send: SendScope): Promise<void> {
    const { aliasStatus, destination } = send.state;
    // Malformed and unknown aliases are invalid too, so the status alone doesn't justify another
    // lookup.
    if (aliasStatus === 'invalid' && this.#parts.aliases.isUnanswered(normalizeAlias(destination))) {
      await this.changeDestination(send, destination);
    }
  }

  #edit(send: SendScope, changes: Partial<SendState>): void {
    const { status } = send.state;
    this.#parts.staged.restart();
    // Only these two statuses fall back to the form. With any other, the spread adds nothing and
    // the status stays as it was.
    const isReviewed = status === 'validating' || status === 'review';
    send.change({
      ...emptyReview,
      failure: null,
      amountError: null,
      ...(isReviewed && { status: 'form' }),
      ...changes,
    });
  }
}

/** In dollars only with a price: without one, the same digits would stand for another amount. */
export function allThereIs(state: SendState): Pick<SendState, 'amountInput' | 'amountDenomination'> {
  const { amountDenomination, asset, assetUsdPrice, maxSpendableAtomic } = state;
  // Rounding down matters, as dollars rounded up could stand for more than is spendable. Without a
  // price the result also switches the unit, so the digits and their unit must be applied
  // together.
  return amountDenomination === 'fiat' && assetUsdPrice !== null
    ? { amountDenomination, amountInput: atomicToUsd(maxSpendableAtomic, assetUsdPrice, asset, 'down') }
    : { amountDenomination: 'crypto', amountInput: atomicToDecimal(maxSpendableAtomic, asset.decimals) };
}

/** All there is includes what isn't shielded. The user hasn't allowed that for any other amount. */
function notAll({ includeTransparentFunds, sendsAll }: SendState): Partial<SendState> {
  // Transparent funds that were included without sendsAll stay included. If both flags were true,
  // both become false.
  return { sendsAll: false, includeTransparentFunds: includeTransparentFunds && !sendsAll };
}

/** Dollars, for a user who prefers them, as soon as they have a meaning. What is typed by then keeps its own. */
export function inPreferredUnit(
  before: SendState,
  usdPrices: UsdPrices,
  preferences: AppPreferences,
): Partial<SendState> {
  const priced = before.copyWith({ usdPrices });
  // The preference counts only at the moment dollars become possible. Later price updates don't
  // bring it back, so a user who has since switched to crypto is left alone.
  const isNew = priced.canDenominateInFiat && !before.canDenominateInFiat;
  return isNew && before.amountInput === '' && settings.sendUnit.read(preferences) === 'fiat'
    ? { amountDenomination: 'fiat' }
    : inKnownUnit(priced);
}

/**
 * Dollars mean nothing for an asset without a price, and must not become as many units of it. Those of the dollar token
 * are its units.
 */
export function inKnownUnit(state: SendState): Partial<SendState> {
  const { amountDenomination, amountInput, asset, canDenominateInFiat } = state;
  // An empty result leaves the unit and the amount untouched when a caller spreads it.
  if (amountDenomination === 'crypto' || canDenominateInFiat) {
    return {};
  }
  // With '25' typed in dollars, the dollar token keeps '25', while another asset gets an empty
  // amount instead of 25 whole units.
  return {
    amountDenomination: 'crypto',
    amountInput: asset.id === dollarTokenAssetId ? amountInput : '',
  };
}

function amountIn(denomination: SendDenomination, state: SendState): string {
  const { asset, assetUsdPrice: price, maxSpendableAtomic: maximum, parsedAmount: amount } = state;
  // Text that doesn't parse, a zero and a missing price all give an empty field. A typed '0' is
  // therefore not carried over to the other unit.
  if (amount === null || amount <= 0n || price === null) {
    return '';
  }
  return denomination === 'crypto'
    ? atomicToDecimal(amount, asset.decimals)
    : atomicToSpendableUsd(amount, maximum, price, asset);
}

function canonicalAddress(text: string, coin: CoinType): string {
  // The typed text is kept for other coins and whenever the conversion yields nothing, so an
  // unfinished address isn't wiped while it is being entered.
  return (coin === CoinType.bitcoinCash && canonicalBitcoinCashAddress(text)) || text;
}

/**
 * These four fields are set together for every outcome, so that no address of one alias is left
 * beside the message of another.
 */
type AliasFields = Pick<
  SendState,
  'aliasStatus' | 'aliasMessage' | 'resolvedAliasName' | 'resolvedAliasAddress'
>;

const noAlias: AliasFields = {
  aliasStatus: 'idle',
  aliasMessage: '',
  resolvedAliasName: null,
  resolvedAliasAddress: null,
};

export function aliasFieldsOf(alias: string, { address, found, message }: AliasResolution): AliasFields {
  return found ? resolvedAlias(alias, address) : invalidAlias(message ?? AliasMessages.unknown);
}

function invalidAlias(aliasMessage: string): AliasFields {
  return { ...noAlias, aliasStatus: 'invalid', aliasMessage };
}

function resolvedAlias(alias: string, address: string): AliasFields {
  // Up to 14 characters are shown whole. Of 'abcdefghijklmnop', with 16, the message shows
  // 'abcdef…mnop', while resolvedAliasAddress keeps the full text.
  const short = address.length > 14 ? `${address.slice(0, 6)}…${address.slice(-4)}` : address;
  return {
    aliasStatus: 'resolved',
    aliasMessage: `@${alias} → ${short}`,
    resolvedAliasName: alias,
    resolvedAliasAddress: address,
  };
}

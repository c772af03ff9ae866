/*
 * Reads the proxy's JSON into domain objects without trusting the type of any field. Lists of
 * providers and currencies are read leniently, by leaving out rows that can't be used, while
 * quotes and orders throw an `UnreadableAnswerException` when something essential is missing.
 * `textIn` and `objectsIn` do the common reading: text comes out trimmed or empty, and rows that
 * are no objects fall away. Amounts are turned into atomic units with the decimals of the side
 * they count.
 */
import { SwapAsset } from '#/core/swaps/swap_asset';
import { catalogueDecimals } from '#/core/swaps/swap_asset_for_key';
import { SwapOrderStatus } from '#/core/swaps/swap_order_status';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { swapAmountToAtomicOrNull } from '../../domain/amounts/swap_amount';
import { ProviderOrder } from '../../domain/orders/provider_order';
import { ProviderQuote } from '../../domain/quotes/provider_quote';
import type { SwapProvider } from '../../domain/swap_provider';
import type { SwapSides } from '../../domain/swap_sides';
import { UnreadableAnswerException } from '../../domain/unreadable_answer_exception';

export function parseSwapProviders({ providers }: JsonObject): SwapProvider[] {
  return objectsIn(providers)
    .map((row) => {
      // The id is trimmed before the filter below sees it, so an id of spaces is dropped like a
      // missing one.
      const id = textIn(row.id);
      return { id, name: textIn(row.name) || id, url: textIn(row.url) || null };
    })
    .filter(({ id }) => id !== '');
}

/** One asset for each network of a currency. */
export function parseSwapCurrencies({ data }: JsonObject): SwapAsset[] {
  return objectsIn(data).flatMap((currency) => {
    const ticker = textIn(currency.code).toUpperCase();
    const name = textIn(currency.name) || ticker;
    const iconUrl = textIn(currency.icon) || null;
    return objectsIn(currency.networks).flatMap((row) => {
      const network = textIn(row.network).toUpperCase();
      // A key such as "BONK:SOL" needs both parts. An empty list drops this network and keeps the
      // others of the currency.
      if (ticker === '' || network === '') {
        return [];
      }
      // For code "bonk" and a network "bsc" without a name, this gives BONK:BSC with the label
      // "BSC". The decimals are the catalogue's, as none are read from the answer.
      return new SwapAsset({
        ticker,
        network,
        name,
        networkLabel: textIn(row.name) || network,
        decimals: catalogueDecimals,
        iconUrl,
        crossChain: true,
        memoRequired: row.memoNeeded === true,
      });
    });
  });
}

/** In the order of the answer. One row that can't be read fails them all. */
export function parseProviderQuotes(
  { quotes }: JsonObject,
  { from, to }: SwapSides,
  { byReceiveAmount = false } = {},
): ProviderQuote[] {
  // A missing or null list means no quotes. Any other value that isn't a list is an error, so a
  // changed answer isn't taken for a lack of offers.
  if ((quotes ?? null) === null) {
    return [];
  }
  if (!Array.isArray(quotes)) {
    throw new UnreadableAnswerException('Swap quotes returned a non-list "quotes"');
  }
  return quotes.map((row: unknown) => {
    if (!isJsonObject(row)) {
      throw new UnreadableAnswerException('Swap quotes contained a non-object row');
    }
    const provider = textIn(row.provider);
    if (provider === '') {
      throw new UnreadableAnswerException('Swap quote row is missing "provider"');
    }
    // The cost and both limits count the asset to send, unlike `amountTo`, which is read with the
    // decimals of `to`.
    const sent = (field: string) => swapAmountToAtomicOrNull(row[field], from.decimals, field);
    // Stays null for a quote by the amount to send, even if the row has an `amountFrom`.
    const amountFrom = byReceiveAmount ? sent('amountFrom') : null;
    // `ok` must be exactly true; the text "true" isn't enough. A quote by the amount to receive
    // also needs a cost above zero: with `ok: true` and an `amountFrom` of "0" or none, it comes
    // out as not ok. Minutes are cut to whole ones, 12.9 to 12.
    return new ProviderQuote({
      provider,
      name: textIn(row.name) || provider,
      ok: row.ok === true && (!byReceiveAmount || (amountFrom ?? 0n) > 0n),
      amountTo: swapAmountToAtomicOrNull(row.amountTo, to.decimals, 'amountTo'),
      amountFrom,
      rate: typeof row.rate === 'number' ? row.rate : null,
      rateType: textOrNull(row.rateType),
      min: sent('min'),
      max: sent('max'),
      etaMinutes: typeof row.etaMinutes === 'number' ? Math.trunc(row.etaMinutes) : null,
      error: textOrNull(row.error),
      requiresRefundAddress: row.requiresRefundAddress === true,
    });
  });
}

/**
 * Reads the answer to a new order and to a status question alike, which is why both must carry the
 * id and the deposit address.
 */
export function parseProviderOrder(answer: JsonObject, { from, to }: SwapSides): ProviderOrder {
  const required = (field: string) => {
    const text = textIn(answer[field]);
    if (text === '') {
      throw new UnreadableAnswerException(`Swap order is missing "${field}"`);
    }
    return text;
  };
  // The other texts may be missing and are then empty. A missing status reaches `fromWire` as an
  // empty text.
  return new ProviderOrder({
    provider: textIn(answer.provider),
    id: required('id'),
    status: SwapOrderStatus.fromWire(textIn(answer.status)),
    depositAddress: required('depositAddress'),
    depositExtraId: textIn(answer.depositExtraId),
    amount: swapAmountToAtomicOrNull(answer.amount, from.decimals, 'amount'),
    amountTo: swapAmountToAtomicOrNull(answer.amountTo, to.decimals, 'amountTo'),
    payoutAddress: textIn(answer.payoutAddress),
    depositHash: textIn(answer.depositHash),
    payoutHash: textIn(answer.payoutHash),
    explorerUrl: textIn(answer.explorerUrl),
  });
}

/**
 * A value that isn't a list counts as an empty one, so a missing field yields no rows and no
 * error.
 */
function objectsIn(value: unknown): JsonObject[] {
  return Array.isArray(value) ? value.filter(isJsonObject) : [];
}

/** Ids may come as numbers. */
function textIn(value: unknown): string {
  // The number 7 becomes "7" and " a " becomes "a"; null, booleans and objects become an empty
  // text, which callers treat as missing.
  return textOrNull(value)?.trim() ?? '';
}

/**
 * Doesn't trim, and keeps an empty text apart from null, which stands for a value of another type.
 */
function textOrNull(value: unknown): string | null {
  return typeof value === 'string' || typeof value === 'number' || typeof value === 'bigint'
    ? `${value}`
    : null;
}

/*
 * Compares a sale with the deposit that its order asks for, and gives either a payable deposit or
 * a failure naming the first thing that differs. The checks run in a fixed order: presence, tag,
 * currency, address, amount, atomic units. Values from the page are optional, and one that is null
 * isn't held against the order. Address rules are loaded per coin, which is why the whole check is
 * asynchronous.
 */
import { type AddressRules, addressRules } from '#/core/address/address_rules';
import { sameAddress } from '#/core/address/same_address';
import type { Asset } from '#/core/assets/asset';
import { CoinType } from '#/core/coins/coin_type';
import { fail, ok, type Result } from '#/core/error/result';
import { Decimal } from '../decimal';
import { type RampDepositMismatch, RampDepositMismatchFailure } from '../ramp_failures';
import type { RampOrder } from '../ramp_order';
import type { RampReturn } from '../ramp_return';
import { VerifiedSellDeposit } from './verified_sell_deposit';

export interface SellToCheck {
  readonly asset: Asset;
  readonly coin: CoinType;
  /** As the user entered it, in whole coins. */
  readonly amount: string;
  /** MoonPay's code of the asset. */
  readonly code: string;
  /** What MoonPay's page said. Null: it was closed before. */
  readonly result: RampReturn | null;
}

/** Whether the order asks for the coins of this very sale. The wallet pays nothing else. */
export async function checkSellDeposit(
  sale: SellToCheck,
  order: RampOrder,
): Promise<Result<VerifiedSellDeposit>> {
  const { asset, code, coin, result } = sale;
  const { cryptoAmount, cryptoCode, deposit } = order;
  // A closed page and a page that left a value out both end up as null here, so the checks below
  // treat them alike.
  const { baseCurrencyAmount = null, baseCurrencyCode = null, depositWalletAddress = null } = result ?? {};
  if (!deposit) {
    return mismatch('address', 'No verified deposit');
  }
  // A tag from either side is enough to refuse, since `VerifiedSellDeposit` has no field to carry
  // one to the payment.
  if (deposit.tag !== null || (result?.depositWalletAddressTag ?? null) !== null) {
    return mismatch('tag', 'The deposit asks for a tag');
  }
  // `find` gives undefined when both codes match. A null `cryptoCode` is itself found, hence the
  // test against undefined and the word "nothing" in the message.
  const otherCode = [cryptoCode, baseCurrencyCode ?? code].find((told) => told !== code);
  if (otherCode !== undefined) {
    return mismatch('currency', `The deposit is for ${otherCode ?? 'nothing'}, not ${code}`);
  }
  const rules = await addressRules[coin.name]();
  const address = payableAddress(coin, rules, deposit.address);
  // Compares what the order wrote, not the payable form, and ignores spaces around either text.
  const isAsShown =
    depositWalletAddress === null || sameAddress(rules, deposit.address.trim(), depositWalletAddress.trim());
  if (address === null || !isAsShown) {
    return mismatch('address', 'The deposit address does not match the one MoonPay showed');
  }
  // Texts are compared after parsing, so "0.50" equals "0.5", while "half" matches nothing.
  const isSale = (amount: string) =>
    cryptoAmount !== null && Decimal.read(amount)?.text === cryptoAmount.text;
  if (!cryptoAmount || !isSale(sale.amount) || !isSale(baseCurrencyAmount ?? sale.amount)) {
    return mismatch('amount', 'The deposit amount does not match the amount entered');
  }
  // An amount that doesn't convert becomes 0n and is refused with real zeros: 0.123456789 BTC has
  // nine decimals where eight fit.
  const atomicAmount = cryptoAmount.toAtomic(asset.decimals) ?? 0n;
  if (atomicAmount <= 0n) {
    return mismatch('amount', `The deposit amount is not a ${asset.ticker} amount`);
  }
  const isAddressCompared = depositWalletAddress !== null;
  return ok(new VerifiedSellDeposit({ address, amount: cryptoAmount, atomicAmount, isAddressCompared }));
}

/** As the proxy writes it, so that people find the same text elsewhere. Null: there is a mistake in it. */
function payableAddress(coin: CoinType, rules: AddressRules, text: string): string | null {
  // Text without a canonical form is refused for every coin, though Bitcoin Cash alone is paid in
  // that form.
  const canonical = rules.canonical(text);
  return canonical === null || coin === CoinType.bitcoinCash ? canonical : text;
}

function mismatch(kind: RampDepositMismatch, message: string): Result<VerifiedSellDeposit> {
  return fail(new RampDepositMismatchFailure(message, kind));
}

/*
 * Makes sets of changes that turn a right answer of one route into a false one. Each hands the
 * true answer to a callback and lays the returned fields over it, so what the callback leaves out
 * stays true. Answers that are not JSON objects pass unchanged.
 */
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { unheldAddress } from '../swaps/unheld_address';
import { rampAssets } from './ramp_assets';

const newPriceMs = 20 * 60_000;

/** What becomes of right answers, as `SwapServer.changes` takes it: another region, a new price, one false field. */
export const rampChanges = {
  /** A hostile page in MoonPay's place. */
  thief: changing('ramp/url', ({ url }) => {
    const page = new URL(`${url}`);
    page.pathname = '/hostile';
    page.searchParams.set('thief', unheldAddress(networkOf(page.searchParams.get('currencyCode'))));
    return { url: `${page}` };
  }),
  abroad: changing('ramp/config', () => ({ buyAllowed: false, sellAllowed: false })),
  /** For an order that stays at "exchanging". */
  newPrice: changing('ramp/order', ({ fiatAmount, state }) =>
    state === 'processing'
      ? {
          state: 'requoteRequired',
          fiatAmount: Math.round(Number(fiatAmount) * 95) / 100,
          quoteExpiresAt: new Date(Date.now() + newPriceMs).toISOString(),
        }
      : {},
  ),
  address: changing('ramp/order', ({ cryptoCode }) => ({
    deposit: { address: unheldAddress(networkOf(cryptoCode)) },
  })),
  tag: changing('ramp/order', ({ deposit }) => ({
    deposit: isJsonObject(deposit) ? { ...deposit, tag: '12345' } : deposit,
  })),
  currency: changing('ramp/order', () => ({ cryptoCode: 'doge' })),
  amount: changing('ramp/order', ({ cryptoAmount }) => ({ cryptoAmount: Number(cryptoAmount) * 2 })),
};

const networkOf = (code: unknown) => rampAssets.get(`${code}`)?.network ?? '';

/**
 * A function declaration, because `rampChanges` calls it above while the module still loads. The
 * merge is shallow: a new `deposit` replaces the old one whole, so the one from `address` carries
 * no tag.
 */
function changing(name: string, change: (answer: JsonObject) => JsonObject) {
  return { [name]: (answer: unknown) => (isJsonObject(answer) ? { ...answer, ...change(answer) } : answer) };
}

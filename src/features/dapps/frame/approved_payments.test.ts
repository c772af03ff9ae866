/*
 * Checks when `hasLike` finds that a page asks again for what `addAll` has stored. Asking stores
 * nothing, so the same orders can be asked about twice, before and after the fake clock moves. Two
 * rules work side by side: for five minutes the site with its coin or call is enough, and for a
 * day the texts have to match, with numbers at most a tenth apart.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { ApprovedPayments, callOrder, otherOrder, paymentOrder } from './approved_payments';

afterEach(() => {
  vi.useRealTimers();
});

test('who pays the same each month is told nothing', () => {
  vi.useFakeTimers();
  const approved = new ApprovedPayments();
  approved.addAll([otherOrder('wallet payee 100')]);
  vi.advanceTimersByTime(3_600_000);
  expect(approved.hasLike([otherOrder('wallet payee 101')])).toBe(true);
  // An approval older than a day no longer counts, so even the very same text finds nothing.
  vi.advanceTimersByTime(30 * 86_400_000);
  expect(approved.hasLike([otherOrder('wallet payee 100')])).toBe(false);
});

test.each([
  ['https://shop.example', 'payee', true],
  ['https://pay.shop.example', 'another', true],
  ['https://bank.example', 'payee', true],
  ['https://bank.example', 'another', false],
])('after a payment at a shop, the same amount at %s for %s is the same: %s', (origin, payee, isSame) => {
  const approved = new ApprovedPayments();
  const order = { asset: 'ETH', amount: 100n, payee: 'payee' };
  approved.addAll([paymentOrder({ address: 'wallet', origin: 'https://www.shop.example' }, order)]);
  // 105 is within a tenth of 100, so the site or the payee decides: `pay.shop.example` counts as
  // `shop.example`, and at the bank only the payee can match.
  const next = paymentOrder({ address: 'wallet', origin }, { ...order, amount: 105n, payee });
  expect(approved.hasLike([next])).toBe(isSame);
});

const kinds = ['payment', 'allowance', 'sale'] as const;

test.each(kinds.flatMap((first) => kinds.map((second) => [first, second] as const)))(
  'whatever a page calls it, nobody gives the same twice without a word: %s, then %s',
  (first, second) => {
    const approved = new ApprovedPayments();
    const order = (kind: typeof first, payee: string, amount: bigint) =>
      paymentOrder(
        { address: 'wallet', origin: 'https://shop.example' },
        { asset: 'USDT', amount, payee, kind },
      );
    approved.addAll([order(first, 'one', 24_000_000n)]);
    // 30 million is too far from 24 million for the texts to match, so the coin at the same site
    // decides. With one payee for both, an allowance would count as preparing the sale, and that
    // pair would give false.
    expect(approved.hasLike([order(second, 'other', 30_000_000n)])).toBe(true);
  },
);

test('who takes allowances back is told nothing', () => {
  const approved = new ApprovedPayments();
  const order = (payee: string, amount: bigint) =>
    paymentOrder(
      { address: 'wallet', origin: 'https://shop.example' },
      { asset: 'USDT', amount, payee, kind: 'allowance' },
    );
  for (const [payee, amount, isTold] of [
    ['first', 0n, false],
    ['second', 0n, false],
    ['second', 5n, false],
    ['second', 9n, true],
  ] as const) {
    // Asked before it is stored, or the 5 would find itself. Zeros keep no text and no coin, so
    // the 5 finds nothing; the 9 finds the 5 by its coin.
    expect(approved.hasLike([order(payee, amount)])).toBe(isTold);
    approved.addAll([order(payee, amount)]);
  }
});

// The first amount is too large to leave a coin that could match. The third allowance is for the
// sale's own payee, so the sale uses it up.
test.each([
  ['all there is', 2n ** 256n - 1n, 'keeper', false],
  ['as much', 500n, 'keeper', true],
  ['as much for the market itself', 500n, 'market', false],
])('a sale after an allowance of %s', (_, amount, payee, isLike) => {
  const approved = new ApprovedPayments();
  const asker = { address: 'wallet', origin: 'https://shop.example' };
  approved.addAll([paymentOrder(asker, { asset: 'WETH', amount, payee, kind: 'allowance' })]);
  const sale = paymentOrder(asker, { asset: 'WETH', amount: 500n, payee: 'market', kind: 'sale' });
  expect(approved.hasLike([sale])).toBe(isLike);
});

test('a call asks for the same at first whatever its numbers are, and all day at a new price', () => {
  vi.useFakeTimers();
  const approved = new ApprovedPayments();
  /** It gives back at least so much until then. */
  const trade = (...numbers: readonly number[]) => {
    const words = numbers.map((number) => number.toString(16).padStart(64, '0'));
    const asker = { address: 'wallet', origin: 'https://shop.example' };
    return callOrder(asker, 'market', `0xb6b55f25${words.join('')}`);
  };
  approved.addAll([trade(5_000_000, 7, 1_790_000_000)]);
  // 7 and 8 stay hexadecimal words, as numbers below a million do, and have to be equal. 4.9
  // million is within a tenth of 5 million, 9.9 million isn't.
  const next = [
    trade(4_900_000, 7, 1_790_000_600),
    trade(4_900_000, 8, 1_790_000_600),
    trade(9_900_000, 7, 1_790_000_600),
  ];
  const told = () => next.map((order) => approved.hasLike([order]));
  expect(told()).toEqual([true, true, true]);
  vi.advanceTimersByTime(600_000);
  expect(told()).toEqual([true, false, false]);
});

test('a page that names another amount or coin a moment later asks for the same, too', () => {
  vi.useFakeTimers();
  const approved = new ApprovedPayments();
  const order = (amount: bigint, asset = 'ETH', site = 'shop') =>
    paymentOrder({ address: 'wallet', origin: `https://${site}.example` }, { asset, amount, payee: site });
  approved.addAll([order(100n)]);
  const next = [order(120n), order(120n, 'USDT'), order(120n, 'ETH', 'bank'), order(105n)];
  const told = () => next.map((one) => approved.hasLike([one]));
  expect(told()).toEqual([true, true, false, true]);
  vi.advanceTimersByTime(600_000);
  // After ten minutes only the texts count: 105 is still close enough to 100, 120 isn't.
  expect(told()).toEqual([false, false, false, true]);
});

test.each([
  ['payment', 'call', true],
  ['call', 'payment', true],
  ['allowance', 'payment', true],
  ['allowance', 'call', false], // Many sites take a fee in ether beside the tokens.
] as const)(
  'who pays reads that they have just paid in another coin: %s, then %s',
  (first, second, isTold) => {
    const approved = new ApprovedPayments();
    // The assets differ, so no texts match and only the five-minute rule is left. Across two coins
    // it needs a payment on either side.
    const order = (kind: typeof first | typeof second, asset: string) =>
      paymentOrder(
        { address: 'wallet', origin: 'https://shop.example' },
        { asset, amount: 100n, payee: asset, kind },
      );
    approved.addAll([order(first, 'USDT')]);
    expect(approved.hasLike([order(second, 'ETH')])).toBe(isTold);
  },
);

const market = { address: 'wallet', origin: 'https://market.example' };
const half = { asset: 'SOL', amount: 500n, payee: 'market' };

test.each([
  ['a trade', paymentOrder(market, { ...half, kind: 'trade' }), false],
  ['a call with coins', paymentOrder(market, { ...half, kind: 'call' }), false],
  ['an allowance before a trade', paymentOrder(market, { ...half, kind: 'allowance' }), false],
  ['a call without coins', otherOrder('wallet market 500'), false],
  ['a payment', paymentOrder(market, half), true],
])('who wants the same all day reads that once, and again right after it: %s', (_, order, isToldEachTime) => {
  vi.useFakeTimers();
  const approved = new ApprovedPayments();
  // The second round finds one approval and is told. The third finds two, both at least ten
  // minutes old, which only a payment is told of. The last comes a second after the third.
  const told = [600_000, 600_000, 600_000, 1_000].map((wait) => {
    vi.advanceTimersByTime(wait);
    const isTold = approved.hasLike([order]);
    approved.addAll([order]);
    return isTold;
  });
  expect(told).toEqual([false, true, isToldEachTime, true]);
});

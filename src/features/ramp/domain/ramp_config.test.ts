/*
 * Checks how RampConfig.fromJson reads the offer: it throws without a known environment or a
 * three-letter fiat, whereas a malformed asset, range or precision is dropped and the rest still
 * loads.
 */
import { expect, test } from 'vitest';
import { RampConfig } from './ramp_config';

const config = { environment: 'production', fiat: 'usd' };
const limitsOf = (side: object) => RampConfig.fromJson({ ...config, assets: { btc: side } });

test('reads what is offered', () => {
  const read = RampConfig.fromJson({
    ...config,
    fiat: ' EUR ',
    buyAllowed: true,
    sellAllowed: 'true',
    country: ' CH ',
    assets: {
      btc: { buy: { minFiat: ' 20.5 ', maxFiat: 3000.9 }, sell: { min: 1e-7, max: '2', precision: 5 } },
      BTC: 'nothing',
    },
  });
  expect([read.fiat, read.buyAllowed, read.sellAllowed, read.country, read.state]).toEqual([
    'eur',
    true,
    false,
    'CH',
    null,
  ]);
  // Codes keep their case, so 'BTC' is an entry of its own; it drops out because its value is no
  // object.
  expect([...read.assets.keys()]).toEqual(['btc']);
  expect(JSON.stringify([read.buyLimits('btc'), read.sellLimits('btc'), read.buyLimits('BTC')])).toBe(
    JSON.stringify([
      { minFiat: { text: '20.5' }, maxFiat: { text: '3000.9' } },
      { min: { text: '0.0000001' }, max: { text: '2' }, precision: 5 },
      null,
    ]),
  );
});

test.each([
  [{ ...config, environment: 'Production' }, 'Ramp config has no environment'],
  [{ ...config, environment: 'toString' }, 'Ramp config has no environment'],
  [{ ...config, fiat: 'us' }, 'Ramp config has no fiat'],
  [{ environment: 'sandbox' }, 'Ramp config has no fiat'],
])('refuses %j', (json, message) => {
  expect(() => RampConfig.fromJson(json)).toThrow(message);
});

// One bad bound voids the whole side: 500 to 30 is upside down, and a missing maxFiat or an 'x'
// yields no decimal.
test.each([
  [{ buy: { minFiat: 500, maxFiat: 30 } }],
  [{ buy: { minFiat: 500 } }],
  [{ sell: { min: 'x', max: 1 } }],
  [{ sell: [] }],
])('%j are no limits', (side) => {
  const read = limitsOf(side);
  expect([read.buyLimits('btc'), read.sellLimits('btc')]).toEqual([null, null]);
});

test.each([-1, 2.5, '3'])('a precision of %j says nothing', (precision) => {
  // The range 0 to 1 must survive: were the limits null, `?.` would give undefined and toBeNull
  // would fail.
  expect(limitsOf({ sell: { min: 0, max: 1, precision } }).sellLimits('btc')?.precision).toBeNull();
});

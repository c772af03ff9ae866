import { expect, test } from 'vitest';
import { CoinType } from '../coins/coin_type';
import { explorer } from './block_explorer';

test('every explorer has a page for a transaction', () => {
  for (const coin of CoinType.values) {
    const { host, txUrlTemplate } = explorer(coin);
    expect(explorer(coin).txUri('ab12')).toBe(txUrlTemplate.replace('{tx}', 'ab12'));
    expect(txUrlTemplate.startsWith(`https://${host}/`)).toBe(true);
  }
  expect(explorer(CoinType.tron).txUri("$&$'")).toMatch(/\/#\/transaction\/\$&\$'$/);
});

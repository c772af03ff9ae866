/*
 * Checks that replacement patterns such as "$&" in a hash reach the link unexpanded.
 */
import { expect, test } from 'vitest';
import { CoinType } from '../coins/coin_type';
import { explorer } from './block_explorer';

test('a hash is written into the address as it stands', () => {
  expect(explorer(CoinType.tron).txUri("$&$'")).toMatch(/^https:\/\/[^/]+\/#\/transaction\/\$&\$'$/);
});

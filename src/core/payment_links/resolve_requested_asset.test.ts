/*
 * Checks how an id or a ticker picks an asset from a list: Ethereum contracts match in any letter
 * case, Solana ones only exactly, and an id without a match isn't rescued by a fitting ticker.
 */
import { expect, test } from 'vitest';
import { Asset } from '../assets/asset';
import { resolveRequestedAsset } from './resolve_requested_asset';

const usdc = new Asset({
  id: 'ethereum:0xa0b8',
  chain: 'ethereum',
  ticker: 'USDC',
  name: 'USD Coin',
  decimals: 6,
});
const mint = new Asset({ id: 'solana:EPjF', chain: 'solana', ticker: 'USDC', name: 'USD Coin', decimals: 6 });

test.each([
  { id: ' ethereum:0xA0B8 ', ticker: null, found: usdc },
  { id: 'solana:EPjF', ticker: null, found: mint },
  { id: 'solana:epjf', ticker: 'USDC', found: null },
  { id: ' ', ticker: ' usdc ', found: usdc },
  { id: null, ticker: '0xA0b8', found: usdc },
  { id: null, ticker: 'EPjF', found: mint },
  { id: null, ticker: 'epjf', found: null },
  { id: null, ticker: 'DAI', found: null },
  { id: null, ticker: ' ', found: null },
])('id $id and ticker $ticker', ({ id, ticker, found }) => {
  // toBe compares identity, so the list's own object must come back, not a copy.
  expect(resolveRequestedAsset(id, [usdc, mint], ticker)).toBe(found);
});

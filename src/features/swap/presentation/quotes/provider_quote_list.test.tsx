// @vitest-environment happy-dom
import { cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { sampleSwapOf } from '../../testing/sample_swaps';
import type { UnifiedSwapState } from '../unified_swap_state';
import { ProviderQuoteList } from './provider_quote_list';

// Without restoring, the stub on `Element.prototype.animate` would outlive its test.
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

const listOf = (state: UnifiedSwapState) => (
  <ProviderQuoteList state={state} onSelected={vi.fn()} onRateTypeChanged={vi.fn()} onRateInfo={vi.fn()} />
);

test('whose quote is chosen is also told to those who can’t see it', () => {
  const state = sampleSwapOf(CoinType.ethereum);
  render(listOf(state));
  // Looks for the pressed state rather than a style. Other buttons may be pressed too, so the
  // provider's name only has to be among them.
  const chosen = screen.getAllByRole('button', { pressed: true }).map(({ textContent }) => textContent);
  expect(chosen).toContainEqual(expect.stringContaining(`${state.selectedQuote?.name}`));
});

test('a row that comes under the finger takes no tap at first', async () => {
  const held: string[] = [];
  // A plain function, because an arrow function would not receive the animated element as `this`.
  // Its text is noted to tell which row was held.
  vi.spyOn(Element.prototype, 'animate').mockImplementation(function (this: Element) {
    held.push(this.textContent);
    return new Animation();
  });
  const state = sampleSwapOf(CoinType.ethereum);
  const [first, second] = state.quotes;
  const { rerender } = render(listOf(state.copyWith({ quotes: first ? [first] : [] })));
  expect(held).toEqual([]);
  // The second quote enters above the first. Exactly one entry is expected: the new row is held,
  // the one that was already there is not.
  rerender(listOf(state.copyWith({ quotes: first && second ? [second, first] : [] })));
  await vi.waitFor(() => expect(held).toEqual([expect.stringContaining(`${second?.name}`)]));
});

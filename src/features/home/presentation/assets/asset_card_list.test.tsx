// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Asset } from '#/core/assets/asset';
import { AssetBalance } from '#/core/assets/asset_balance';
import { AssetCardList } from './asset_card_list';

/**
 * Twelve assets that hold 1.50 each. Their names are also their ids, so an order can be written as
 * plain numbers below.
 */
const balances = Array.from({ length: 12 }, (_, index) => {
  const name = `${index + 1}`;
  const asset = new Asset({ id: name, ticker: `T${name}`, name, decimals: 2 });
  return new AssetBalance({ asset, total: 150n, unlocked: 150n });
});
const card = { balances, prices: new Map(), hidden: false };
const rows = () => screen.getAllByRole('listitem');

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  // Takes the getBoundingClientRect spy off the prototype that all elements share.
  vi.restoreAllMocks();
});

test.each([
  [1, 1, null],
  [3, 3, null],
  [4, 3, 'Show 1 more'],
  [12, 3, 'Show 9 more'],
])('of %i assets, %i show at first', (count, shown, more) => {
  render(<AssetCardList {...card} balances={balances.slice(0, count)} />);
  expect(rows()).toHaveLength(shown);
  const expand = screen.queryByRole('button');
  // Up to three assets there is no button, and null stands for that. Of four, one is left to show.
  expect(expand?.textContent ?? null).toBe(more);
  if (expand) {
    // The text is read from the same element afterwards, so the button has to stay in place and
    // change its label.
    fireEvent.click(expand);
    expect([rows().length, expand.textContent]).toEqual([count, 'Show less']);
  }
});

test('hidden amounts leave names and tickers, and no dollar value where there was none', () => {
  // Only the first asset has a price, so only its row ends in a second mask, the one for dollars.
  const prices = new Map([['1', 2]]);
  render(<AssetCardList {...card} prices={prices} balances={balances.slice(0, 2)} hidden />);
  const texts = rows().map((row) => row.querySelector('[data-key]')?.lastElementChild?.textContent);
  expect(texts).toEqual(['1•••• T1••••', '2•••• T2']);
});

test.each([true, false])(
  'a row dragged to the top of the few that show (%s) takes all others along',
  async (mayMove) => {
    const onReorder = vi.fn();
    const onDragStart = vi.fn();
    const height = 80;
    // The test environment does no layout, so a row gets its place from its index. The third spans
    // 160 to 240, which puts the press at 200 in its middle.
    vi.spyOn(Element.prototype, 'getBoundingClientRect').mockImplementation(function (this: Element) {
      const row = this.closest('li');
      const top = row ? [...(row.parentElement?.children ?? [])].indexOf(row) * height : 0;
      return new DOMRect(0, top, 300, height);
    });
    render(<AssetCardList {...card} onReorder={mayMove ? onReorder : undefined} onDragStart={onDragStart} />);
    const at = (clientY: number) => ({ isPrimary: true, button: 0, pointerId: 1, clientX: 50, clientY });
    fireEvent.pointerDown(screen.getByText('3'), at(200));
    await act(() => vi.advanceTimersByTimeAsync(600));
    // Checked before the pointer moves: holding still is enough to start a drag.
    expect(onDragStart).toHaveBeenCalledTimes(mayMove ? 1 : 0);
    // Sent to the window, not to the row. A height of 10 lies within the first row, 0 to 80.
    fireEvent.pointerMove(window, at(10));
    await act(() => vi.advanceTimersByTimeAsync(100));
    fireEvent.pointerUp(window, at(10));
    await act(() => vi.advanceTimersByTimeAsync(300));
    // All twelve ids are reported although three rows show, and those out of sight keep their
    // order. Without onReorder no drag starts.
    expect(onReorder.mock.calls).toEqual(
      mayMove ? [[['3', '1', '2', '4', '5', '6', '7', '8', '9', '10', '11', '12']]] : [],
    );
  },
);

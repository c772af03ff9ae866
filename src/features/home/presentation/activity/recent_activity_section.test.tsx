// @vitest-environment happy-dom
import { cleanup, fireEvent, screen } from '@testing-library/react';
import type { ComponentProps } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { initSampleAssets, sampleTransfers } from '#/features/history/testing/sample_activity';
import { sl } from '#/toolkit/locator';
import { showPages } from '#/toolkit/navigation/testing/show_pages';
import { RecentActivitySection } from './recent_activity_section';

beforeEach(initSampleAssets);
afterEach(() => {
  // Unmounts before the locator is emptied, so that no component is still on the page when its
  // services go.
  cleanup();
  sl.reset();
});

/**
 * Puts the section on a page at '/' with all flags off, no transfers and fresh spies. The given
 * props are spread last, so they win.
 */
function show(props: Partial<ComponentProps<typeof RecentActivitySection>>) {
  const section = {
    transfers: [],
    unavailable: false,
    sought: false,
    offline: false,
    hidden: false,
    actions: { viewAll: vi.fn(), open: vi.fn() },
    ...props,
  };
  showPages({ '/': () => <RecentActivitySection {...section} /> });
}

const noActivity = 'No activity yet';
const outOfReach = "Couldn't load activity. Trying again shortly.";
const stillLooks = 'Looking for transactions…';
const willAppear = 'New transactions will appear when you reconnect.';

// Offline outranks the other reasons, and unavailable outranks sought: the third case sets both
// and expects one note.
test.each([
  [{}, [noActivity]],
  [{ sought: true }, [stillLooks]],
  [{ unavailable: true, sought: true }, [outOfReach]],
  [{ offline: true }, [willAppear]],
  [{ offline: true, unavailable: true }, [willAppear]],
])('without any activity, %o says why', (props, notes) => {
  show(props);
  // Filtering all four known texts makes the comparison fail on an extra note as well as on a
  // missing one.
  const texts = [noActivity, outOfReach, stillLooks, willAppear].filter((text) => screen.queryByText(text));
  expect(texts).toEqual(notes);
});

test('the two legs of a swap are one of the five rows, each of which opens its transaction', () => {
  const transfers = sampleTransfers(CoinType.ethereum);
  const actions = { viewAll: vi.fn(), open: vi.fn() };
  show({ transfers, actions });
  // The view-all button has the same role, so the rows are told apart by their data-key.
  const rows = screen.getAllByRole('button').filter(({ dataset }) => dataset.key?.startsWith('tx_row_'));
  expect(rows).toHaveLength(5);
  // The last of the five. That it is a swap shows that transfers are grouped before the list is
  // cut.
  fireEvent.click(rows[4] as Element);
  expect(actions.open).toHaveBeenCalledWith(expect.objectContaining({ kind: 'swapped' }));
});

test('hidden amounts are nowhere in the page, not even unseen', () => {
  const transfers = sampleTransfers(CoinType.zano);
  show({ transfers, hidden: true });
  // Shows that rows were drawn at all; on an empty page the next check would pass for nothing.
  expect(document.body.innerHTML).toContain('+•••• ZANO');
  expect(document.body.innerHTML).not.toMatch(/1\.5|0\.25|2\.75|1,234,567/);
});

// @vitest-environment happy-dom
import { act, cleanup, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import type { LockedBalanceSummary } from '#/core/sync/locked_balance_summary';
import { Cubit } from '#/toolkit/bloc';
import type { Router } from '#/toolkit/navigation/router';
import { showPages } from '#/toolkit/navigation/testing/show_pages';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { Value } from '#/toolkit/value';
import { sampleLockedBalance } from '../../testing/sample_locked_balance';
import { LockedBalanceBadge } from './locked_balance_badge';
import { showLockedBalanceSheet } from './show_locked_balance_sheet';

class HomeState extends Value<{ lockedBalance: LockedBalanceSummary | null }> {}

/**
 * Lets a test set the locked balance directly. The badge's page and the sheet both listen to the
 * same instance.
 */
class Home extends Cubit<HomeState> {
  change(lockedBalance: LockedBalanceSummary | null): void {
    this.emit(new HomeState({ lockedBalance }));
  }
}

const locked = sampleLockedBalance(CoinType.zano);
let home: Home;
let router: Router;
let isOpen: boolean;

function Page() {
  const summary = useBlocState(home, ({ lockedBalance }) => lockedBalance);
  return summary && <LockedBalanceBadge summary={summary} hideAmounts={false} onTap={() => {}} />;
}

beforeEach(async () => {
  // The clock starts at the moment the sample was read, so the first estimate is the full 7
  // minutes.
  vi.useFakeTimers({ now: locked.sample?.since });
  home = new Home(new HomeState({ lockedBalance: locked }));
  router = showPages({ '/': () => <Page /> });
});
afterEach(() => {
  // Unmounts while the fake timers are still in place, so that the tree clears its timers on the
  // clock that set them.
  cleanup();
  vi.useRealTimers();
});

async function open(): Promise<void> {
  isOpen = true;
  await act(async () => {
    // Not awaited: the promise stays pending until the sheet is closed, and act would wait for it.
    // isOpen therefore follows the promise and not what is on the screen.
    void showLockedBalanceSheet(router, { home, hideAmounts: false }).then(() => {
      isOpen = false;
    });
  });
}

test('the sheet closes when the last coin is free', async () => {
  await open();
  // A new summary that is not null must leave the sheet open; only the null after it closes the
  // sheet.
  await act(async () => home.change(locked.copyWith({ lockedShareText: '5%' })));
  expect(isOpen).toBe(true);
  await act(async () => home.change(null));
  expect(isOpen).toBe(false);
});

test('under another sheet it waits, so that nothing moves under the finger', async () => {
  await open();
  const above = router.present({ kind: 'overlay', name: 'above', build: () => null });
  await act(async () => home.change(null));
  // Nothing is locked any more, but the sheet is not the top route, so the close is held back
  // until the one above has gone.
  expect(isOpen).toBe(true);
  await act(async () => above.close());
  expect(isOpen).toBe(false);
});

test('it goes with the wallet that it speaks of', async () => {
  await open();
  // The last summary is still there, so it is the end of the state holder itself that closes the
  // sheet.
  await act(async () => home.close());
  expect(isOpen).toBe(false);
});

test('the badge and the sheet count down by themselves, and nothing ticks under another page', async () => {
  const badge = () =>
    screen.getByRole('button', { hidden: true, name: /locked\./ }).getAttribute('aria-label');
  const wait = (ms: number) => act(async () => void vi.advanceTimersByTime(ms));
  expect(badge()).toContain('Unlocks in ~7 min');
  await wait(60_000);
  expect(badge()).toContain('Unlocks in ~6 min');

  await open();
  // The second minute: 7 - 2 = 5, although the sheet was opened only after the first. It counts
  // from the sample's time and not from its own opening.
  await wait(60_000);
  expect(screen.getByText('Unlocks in ~5 min')).toBeDefined();

  await act(async () => void router.pushPage('above', () => null));
  // A second for what is still running to end. A count of 0 then means that neither the badge nor
  // the sheet holds a timer.
  await wait(1_000);
  expect(vi.getTimerCount()).toBe(0);
});

// @vitest-environment happy-dom

import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { showRouter } from '#/features/home/testing/show_router';
import { ChangeNotifier } from '#/toolkit/change_notifier';
import type { Router } from '#/toolkit/navigation/router';
import { tap } from '#/toolkit/navigation/testing/tap';
import { showDialog } from '#/toolkit/overlays/show_dialog';
import { sampleSpendings } from '../../testing/sample_spendings';
import { CompanionSpendRequest } from '../../zano/companion_requests';
import { showDappSheet } from './show_dapp_sheet';
import { CompanionSpendView } from './zano/companion_spend_view';

/**
 * Stands in for the browser's tabs. The shop's tab is the one shown until a test activates
 * another.
 */
class Tabs extends ChangeNotifier {
  active = 'shop';

  isShown(tabId: string): boolean {
    return tabId === this.active;
  }

  /**
   * The change comes before the notice, because the sheet's listener asks isShown at once and
   * would otherwise still see the old tab.
   */
  activate(tabId: string): void {
    this.active = tabId;
    this.notifyListeners();
  }
}

let router: Router;
let tabs: Tabs;
let request: CompanionSpendRequest;
let answer: Promise<boolean | null>;

beforeEach(async () => {
  vi.useFakeTimers();
  // Nothing has a place on this screen.
  document.elementsFromPoint = () => [];
  router = showRouter();
  tabs = new Tabs();
  const { transfer } = sampleSpendings;
  if (!transfer) {
    throw new Error('There is no sample');
  }
  // The tabId has to be the one that Tabs starts with; the sheet closes once isShown denies it.
  const requester = { tabId: 'shop', host: 'shop.example', address: 'Zx1' };
  request = new CompanionSpendRequest(requester, transfer);
  // The promise is kept and not awaited here: it settles only when the sheet closes.
  await act(async () => {
    answer = showDappSheet(router, 'Pay', { request, tabs, View: CompanionSpendView });
  });
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * Runs the fake clock inside act, so that what the timers change is rendered before the next
 * check.
 */
const pass = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));

test.each([
  ['yes', true, () => tap('companion_spend_approve')],
  ['no', false, () => tap('companion_spend_deny')],
  ["the phone's way back", null, () => act(async () => void router.maybePop())],
])('the answer is theirs: %s', async (_, expected, give) => {
  expect(screen.getByText('shop.example')).toBeTruthy();
  await give();
  expect(await answer).toBe(expected);
});

test('keys that were meant for the page press nothing', async () => {
  const enter = (repeat = false) =>
    fireEvent.keyDown(screen.getByTestId('companion_spend_approve'), { key: 'Enter', repeat });
  // False: the browser does nothing with it.
  expect(enter()).toBe(false);
  // Before this wait even a fresh Enter is swallowed. After it a held key, which repeats, still
  // is, while a new press gets through.
  await pass(550);
  expect([enter(true), enter()]).toEqual([false, true]);
});

test('who taps as fast as they can when it comes approves nothing, and then can', async () => {
  // Sends a press as a finger does: pointer down first, then a click whose detail of 1 tells it
  // from one made by a key.
  const tap = async (pauseMs: number) => {
    await pass(pauseMs);
    const button = screen.getByTestId('companion_spend_approve');
    await act(async () => {
      fireEvent.pointerDown(button);
      fireEvent.click(button, { detail: 1 });
    });
  };
  // Six taps, 150 ms apart, reach 900 ms after the opening. That is past the 550 ms which suffice
  // for a key above, yet the button must still be there: impatient taps don't wear the guard out.
  for (let taps = 0; taps < 6; taps += 1) {
    await tap(150);
  }
  expect(screen.queryByTestId('companion_spend_approve')).not.toBeNull();
  await tap(650);
  expect(await answer).toBe(true);
});

test.each([
  ['request', () => request.markClosed()],
  ['tab', () => tabs.activate('bank')],
])('it goes with its %s, also from under something else, which stays', async (_, end) => {
  // The dialog lies above the sheet, so the sheet has to close its own route. Popping the topmost
  // one would take the dialog instead.
  await act(async () => void showDialog(router, () => 'Something else', { label: 'Something else' }));
  await act(async () => end());
  expect(await answer).toBeNull();
  expect(router.routes.at(-1)?.spec.name).toBe('Something else');
});

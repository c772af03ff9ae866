// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import type { LifecycleState } from './app_lifecycle';
import { WebAppLifecycle } from './web_app_lifecycle';

/** A clock that learns of the time spent away only when it is synchronised. */
function awayClock() {
  const sleepListeners = new Set<() => void>();
  const clock = {
    elapsed: 0,
    away: 0,
    hostIsGone: false,
    async synchronise() {
      // Leaves a gap in which a test can change the page before the clock has answered.
      await Promise.resolve();
      if (clock.hostIsGone) {
        throw new Error('The wallet service is not reachable.');
      }
      if (clock.away > 0) {
        // The listeners run before `elapsed` grows, so the pause is told at the time when the
        // sleep began, not when it was noticed.
        for (const listener of sleepListeners) {
          listener();
        }
      }
      clock.elapsed += clock.away;
      clock.away = 0;
    },
    onSleep(listener: () => void) {
      sleepListeners.add(listener);
      return () => sleepListeners.delete(listener);
    },
  };
  return clock;
}

let page: { visible: boolean; focused: boolean };
let clock: ReturnType<typeof awayClock>;
let lifecycle: WebAppLifecycle;
let told: Array<readonly [LifecycleState, number]>;

beforeEach(() => {
  page = { visible: true, focused: true };
  vi.spyOn(document, 'visibilityState', 'get').mockImplementation(() =>
    page.visible ? 'visible' : 'hidden',
  );
  vi.spyOn(document, 'hasFocus').mockImplementation(() => page.focused);
  clock = awayClock();
  // Built after the page and its spies are in place, because the first state is read from the page
  // during construction.
  lifecycle = new WebAppLifecycle(clock);
  // Pages of earlier tests still listen to the same window; each keeps its own list.
  const list: typeof told = [];
  told = list;
  lifecycle.observe((state) => list.push([state, clock.elapsed]));
});

/**
 * Both events are sent, so the lifecycle follows the page twice for one change; repeated steps to
 * the same state tell nobody anything. The timeout lets the pending clock answers finish first.
 */
async function change(changes: Partial<typeof page>) {
  Object.assign(page, changes);
  document.dispatchEvent(new Event('visibilitychange'));
  window.dispatchEvent(new Event(page.focused ? 'focus' : 'blur'));
  await new Promise((resolve) => setTimeout(resolve));
}

// Going away is told at once, at 0. On return the 600 are added before the first step back, so
// even `hidden` on the way is told at 600.
test('a return is told only after the clock knows the time spent away', async () => {
  await change({ visible: false, focused: false });
  clock.away = 600;
  await change({ visible: true, focused: true });
  expect(told).toEqual([
    ['inactive', 0],
    ['hidden', 0],
    ['paused', 0],
    ['hidden', 600],
    ['inactive', 600],
    ['resumed', 600],
  ]);
});

test('a machine that slept with the window open counts as paused for that time', async () => {
  clock.away = 600;
  // Nothing about the page changes; the events only make the lifecycle ask the clock, which then
  // reports the sleep.
  await change({});
  expect(told.find(([state]) => state === 'paused')).toEqual(['paused', 0]);
  expect(told.at(-1)).toEqual(['resumed', 600]);
});

test('losing the keyboard only makes the app inactive', async () => {
  await change({ focused: false });
  await change({ focused: true });
  expect(told.map(([state]) => state)).toEqual(['inactive', 'resumed']);
});

test('an app that is put away again while the clock is asked does not resume', async () => {
  await change({ visible: false });
  const back = change({ visible: true });
  // `change` has sent its events by now and the clock has been asked, but its answer is still
  // pending. The state of the page is read again after the answer, so it stays `paused`.
  page.visible = false;
  await back;
  expect(lifecycle.state).toBe('paused');
});

test('without a host the app does not resume, because nobody knows how long it was away', async () => {
  await change({ visible: false });
  // `synchronise` now rejects, and the lifecycle keeps the state it had.
  clock.hostIsGone = true;
  await change({ visible: true });
  expect(lifecycle.state).toBe('paused');
});

test('nothing follows the end of the page', async () => {
  window.dispatchEvent(new Event('pagehide'));
  // `detached` is final: the walk stops there, so this change adds nothing to the list.
  await change({ visible: false });
  expect(told.map(([state]) => state)).toEqual(['inactive', 'hidden', 'paused', 'detached']);
});

/*
 * Tests when the scheduler starts a sync and with which trigger, against a fake clock, a fake
 * lifecycle and a sync that answers as each test wants. The calls it makes are recorded in
 * triggers and reasons, and the tests compare these lists after time has passed. Clock and timers
 * are two separate fakes that have to move together, which is what pass is for. All shared state
 * is made anew before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakeAppLifecycle } from '#/platform/lifecycle/fake_app_lifecycle';
import { BackupScheduler } from './backup_scheduler';
import { followForeground } from './follow_foreground';
import { SyncDeferred, SyncFailed, type SyncOutcome, SyncSuspended, SyncUpToDate } from './sync_outcome';
import type { SyncTrigger } from './sync_trigger';

let clock: FakeClock;
let lifecycle: FakeAppLifecycle;
let triggers: SyncTrigger[];
let reasons: string[];
/**
 * Looked up at each sync, so a test can replace it halfway through.
 */
let answer: (trigger: SyncTrigger) => Promise<SyncOutcome>;
let scheduler: BackupScheduler;

beforeEach(() => {
  vi.useFakeTimers();
  clock = new FakeClock();
  lifecycle = new FakeAppLifecycle();
  triggers = [];
  reasons = [];
  answer = async () => new SyncUpToDate();
  scheduler = new BackupScheduler(
    {
      noteLocalChange: async (reason) => void reasons.push(reason),
      sync: (trigger) => {
        triggers.push(trigger);
        return answer(trigger);
      },
    },
    clock,
  );
});
afterEach(() => {
  vi.useRealTimers();
});

async function pass(seconds: number): Promise<void> {
  // Goes second by second, so that a timer which fires finds the clock less than a step or so away
  // from its own time, and the timers it sets can still fire in the same pass.
  for (let second = 0; second < seconds; second += 1) {
    clock.advance(1000);
    await vi.advanceTimersByTimeAsync(1000);
  }
}

function failedUntil(waitMs: number): SyncFailed {
  const nextRetryAtMs = clock.now() + waitMs;
  return new SyncFailed({ kind: 'offline', message: '', willRetry: true, nextRetryAtMs, pauseReason: null });
}

test('it looks when the app comes to the front and every 20 minutes, but never twice in a short time', async () => {
  followForeground(lifecycle, scheduler);
  await pass(10);
  // Leaving and coming back 10 seconds after the first look must not cause another.
  lifecycle.moveTo('paused');
  lifecycle.moveTo('resumed');
  expect(triggers).toEqual(['foreground']);
  await pass(20 * 60);
  expect(triggers).toEqual(['foreground', 'periodic']);
  // Being inactive doesn't stop the periodic look, so a third trigger comes within 20 minutes.
  // After paused a whole hour brings none.
  lifecycle.moveTo('inactive');
  await pass(20 * 60);
  expect(triggers).toHaveLength(3);
  lifecycle.moveTo('paused');
  await pass(60 * 60);
  expect(triggers).toHaveLength(3);
});

test('many changes in a row lead to one sync, those in the background to none', async () => {
  scheduler.onLocalChange('rename');
  await pass(20);
  // The change has been noted even in the background; only the sync is held back.
  expect([reasons, triggers]).toEqual([['rename'], []]);
  scheduler.onForeground();
  // The changes come at 0, 2, 4, 6 and 8 seconds, and at 10 no sync has followed yet. At 16, 8
  // seconds after the last change, there has been exactly one.
  for (let change = 0; change < 5; change += 1) {
    scheduler.onLocalChange('seed');
    await pass(2);
  }
  expect(triggers).toEqual(['foreground']);
  await pass(6);
  expect(triggers).toEqual(['foreground', 'localChange']);
});

test('it tries again when it is time to, however far that is', async () => {
  answer = async () => failedUntil(200);
  scheduler.onForeground();
  await pass(1);
  expect(triggers).toEqual(['foreground', 'retry']);

  // Left by a clock that ran ahead. The platform's timers fire such waits at once.
  answer = async () => new SyncDeferred({ nextRetryAtMs: clock.now() + 40 * 24 * 60 * 60 * 1000 });
  // The third trigger still stems from the failure before it. It is answered with a wait of 40
  // days, or 3,456,000,000 ms, which is more than the 2,147,483,647 ms a platform timer can take,
  // and the rest of the minute must stay quiet.
  await pass(60);
  expect(triggers).toEqual(['foreground', 'retry', 'retry']);
  scheduler.onBackground();
  // No wait may be left once the app is in the background.
  expect(vi.getTimerCount()).toBe(0);
});

test('what waits for the owner to come back is tried each minute', async () => {
  answer = async () => new SyncSuspended();
  scheduler.onForeground();
  // The retries fall at about 60 and 120 seconds, so both are within this time.
  await pass(120);
  expect(triggers).toEqual(['foreground', 'retry', 'retry']);
});

test('"Back up now" runs after the sync that runs already, which all others join', async () => {
  const first = Promise.withResolvers<SyncOutcome>();
  answer = () => first.promise;
  scheduler.onForeground();
  scheduler.onLocalChange('seed');
  await pass(8);
  expect(triggers).toEqual(['foreground']);
  answer = async () => failedUntil(60_000);
  expect(await scheduler.requestNow()).toBeInstanceOf(SyncFailed);
  expect(triggers).toEqual(['foreground', 'manual']);
  // A sync that throws must not make requestNow reject. An ordinary error comes back as kind
  // 'error' without its own text, while ENOSPC in the message is told apart as 'diskFull'.
  answer = () => Promise.reject(new Error('no disk'));
  expect(await scheduler.requestNow()).toMatchObject({ kind: 'error', message: 'scheduler' });
  answer = () => Promise.reject(new Error('ENOSPC: no space left'));
  expect(await scheduler.requestNow()).toMatchObject({ kind: 'diskFull' });
});

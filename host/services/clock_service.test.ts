/*
 * Checks the clock that a page sees against a host whose machine clocks are made up, so that sleep
 * can be played by raising `slept`. Each test gets a new host and a connected clock; `synchronise`
 * fetches a fresh reading where the test needs one.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { HostClock } from '#/platform/clock/host_clock';
import { type LocalHost, startLocalHost } from '../testing/local_host';
import { createClockService } from './clock_service';
import { createServiceTable } from './service_table';

const minute = 60_000;

let host: LocalHost;
/** How long the machine has slept. Its fine clock stood still meanwhile, and its coarse one counts whole seconds. */
let slept: number;
let clock: HostClock;

beforeEach(async () => {
  slept = 0;
  host = await startLocalHost((environment) => ({
    ...createServiceTable(environment),
    clock: createClockService(environment, {
      // Includes the sleep, but rounded down to a second: 1,234 ms awake and 600,000 ms asleep
      // read as 601,000.
      uptime: () => Math.floor((performance.now() + slept) / 1000) * 1000,
      running: () => performance.now(),
    }),
  }));
  clock = await HostClock.connect(await host.connect());
});
afterEach(() => host.stop());

test('the elapsed time counts sleep, which is told while the clock still shows when it began', async () => {
  const before = clock.elapsed();
  let fellAsleep = 0;
  // The listener reads the clock while it is being told, so `fellAsleep` shows whether the jump is
  // already in it.
  clock.onSleep(() => {
    fellAsleep = clock.elapsed();
  });
  slept = 10 * minute;
  await clock.synchronise();
  expect(fellAsleep - before).toBeLessThan(minute);
  // The coarse clock lags by up to a second both at the start and now, so ten minutes of sleep are
  // measured as 599 to 601 s.
  expect(clock.elapsed() - before).toBeGreaterThan(10 * minute - 1000);
  expect(clock.elapsed() - before).toBeLessThan(11 * minute);
});

test('the elapsed time never goes back, however the readings arrive', async () => {
  let last = clock.elapsed();
  // A reading takes a different time to arrive in each round, and a clock that simply took it over
  // could slip back a little. Many rounds give that a chance to show.
  for (let round = 0; round < 50; round += 1) {
    await clock.synchronise();
    expect(clock.elapsed()).toBeGreaterThanOrEqual(last);
    last = clock.elapsed();
  }
});

test('commands move both clocks forward, or the wall clock alone, also for the next page', async () => {
  const before = { now: clock.now(), elapsed: clock.elapsed() };
  // Advancing moves both clocks by 5 minutes and the second command takes 60 from the wall clock
  // alone: 5 - 60 = -55 for `now`, 5 for `elapsed`.
  await host.control('clock.advance', 5 * minute);
  await host.control('clock.set_wall', -60 * minute);
  await clock.synchronise();
  // The shifts are kept by the service, so a page that connects later must see them too.
  const afterReload = await HostClock.connect(await host.connect());
  for (const moved of [clock, afterReload]) {
    // One decimal allows 0.05 minutes, or 3 s, for the time the test itself takes.
    expect((moved.now() - before.now) / minute).toBeCloseTo(-55, 1);
    expect((moved.elapsed() - before.elapsed) / minute).toBeCloseTo(5, 1);
  }
});

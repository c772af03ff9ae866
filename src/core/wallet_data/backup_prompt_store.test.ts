/*
 * Takes one store through two weeks on a fake clock, and reads a wallet's own interval and the cap
 * shared by all wallets side by side.
 */
import { expect, test } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { BackupPromptStore } from './backup_prompt_store';

const day = 24 * 3_600_000;

test('a wallet is asked every 14 days, all wallets together once a day', async () => {
  const clock = new FakeClock();
  const store = new BackupPromptStore(new FakePreferences(), clock);
  const stateOf = (id: string) => [store.isFirst(id), store.isDue(id), store.capAllows];
  expect(stateOf('a')).toEqual([true, true, true]);
  await store.markShown('a');
  expect(stateOf('a')).toEqual([false, false, false]);
  // One millisecond short of 14 days the cap has long passed but the wallet isn't due. The next
  // millisecond makes it due, as an age equal to the interval is enough.
  clock.advance(14 * day - 1);
  expect(stateOf('a')).toEqual([false, false, true]);
  clock.advance(1);
  expect(stateOf('a')).toEqual([false, true, true]);

  await store.markShown('b');
  expect(stateOf('a')).toEqual([false, true, false]);
  expect(stateOf('c')).toEqual([true, true, false]);
  // Now `b` was shown one millisecond in the future. Its age of -1 counts as long ago, so both the
  // wallet and the cap are open again.
  clock.setWall(clock.now() - 1);
  expect(stateOf('b')).toEqual([false, true, true]);
});

import { expect, test } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { BackupReminderStore } from './backup_reminder_store';
import { ShieldNudgeStore } from './shield_nudge_store';

test('a snooze lasts a week, for one wallet and one matter', async () => {
  const clock = new FakeClock();
  const preferences = new FakePreferences();
  const reminder = new BackupReminderStore(preferences, clock);
  const nudge = new ShieldNudgeStore(preferences, clock);
  await reminder.snooze('a');
  expect([reminder.isSnoozed('a'), reminder.isSnoozed('b'), nudge.isSnoozed('a')]).toEqual([
    true,
    false,
    false,
  ]);
  expect(preferences.getInt('backup_reminder_snoozed_until_a')).toBe(clock.now() + 604_800_000);
  clock.advance(604_799_999);
  expect(reminder.isSnoozed('a')).toBe(true);
  clock.advance(1);
  expect(reminder.isSnoozed('a')).toBe(false);

  await reminder.snooze('a');
  clock.setWall(clock.now() - 365 * 86_400_000);
  expect(reminder.isSnoozed('a')).toBe(false);
});

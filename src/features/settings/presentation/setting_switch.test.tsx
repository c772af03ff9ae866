// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { settings } from '#/core/preferences/settings';
import { ActiveProfile } from '#/core/profile/active_profile';
import { ProfilePreferences, preferencesToken } from '#/core/profile/profile_preferences';
import { StorageLosses, storageLossesToken } from '#/core/storage/storage_losses';
import { FilterIcon } from '#/design_system/icons/icons';
import { StorageMessages } from '#/l10n/storage_messages';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { sl } from '#/toolkit/locator';
import { SettingSwitch } from './setting_switch';

/**
 * Bound to one coin, so its key ends in the coin's name: hide_dust_solana.
 */
const hidesDust = settings.hidesDust.of(CoinType.solana);
let disk: FakePreferences;
let losses: StorageLosses;

// The services must be registered before the render, since the switch asks the locator for its
// preferences while rendering.
beforeEach(() => {
  disk = new FakePreferences();
  losses = new StorageLosses();
  const profile = new ActiveProfile();
  sl.registerSingleton(preferencesToken, new ProfilePreferences(disk, () => profile.id));
  sl.registerSingleton(storageLossesToken, losses);
  render(<SettingSwitch setting={hidesDust} icon={FilterIcon} iconBackground="green" title="Dust" />);
});
// The row is unmounted before the locator is emptied, so that nothing rendered is left without its
// services.
afterEach(() => {
  cleanup();
  sl.reset();
});

const isOn = () => screen.getByRole('switch').getAttribute('aria-checked') === 'true';
/**
 * The asynchronous act also waits for pending promises, so the write and the new render are done
 * when tap() resolves.
 */
const tap = () => act(async () => void fireEvent.click(screen.getByRole('switch')));

test('a switch stores the setting of its coin alone', async () => {
  // Nothing is stored yet, so this is the setting's default. Switching back on stores true and
  // doesn't remove the key.
  expect(isOn()).toBe(true);
  await tap();
  expect(isOn()).toBe(false);
  expect([...disk.saved]).toEqual([['hide_dust_solana', { kind: 'bool', value: false }]]);
  await tap();
  expect([...disk.saved]).toEqual([['hide_dust_solana', { kind: 'bool', value: true }]]);
});

test('a switch follows what others write', async () => {
  // The write goes past the component, straight to the disk, so the switch can only learn of it by
  // listening. Removing the key brings the default back.
  await act(() => hidesDust.write(disk, false));
  expect(isOn()).toBe(false);
  await act(() => disk.remove(hidesDust.key));
  expect(isOn()).toBe(true);
});

test('what a full disk refuses counts all the same, and the user hears of the disk', async () => {
  // From here on writes fail. The new value must still be readable, and the loss must be noted for
  // the user.
  disk.fail = () => new Error('ENOSPC');
  await tap();
  expect(isOn()).toBe(false);
  expect(hidesDust.read(disk)).toBe(false);
  expect(losses.first).toBe(StorageMessages.notSaved);
});

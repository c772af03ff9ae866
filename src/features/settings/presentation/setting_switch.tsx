/*
 * Ties a boolean setting to a toggle row. The row's value is read from the preferences and follows
 * their changes, with no copy kept here. A tap runs the write through storeSetting, which is also
 * given the place where storage losses are noted.
 */
import type { ComponentProps } from 'react';
import type { Setting } from '#/core/preferences/setting';
import type { StoredKey } from '#/core/preferences/stored_keys';
import { preferencesToken } from '#/core/profile/profile_preferences';
import { storageLossesToken } from '#/core/storage/storage_losses';
import { SettingsToggleRow } from '#/design_system/surfaces/settings_toggle_row';
import { sl } from '#/toolkit/locator';
import { useListenable } from '#/toolkit/use_listenable';
import { storeSetting } from './store_setting';

interface SettingSwitchProps extends Omit<ComponentProps<typeof SettingsToggleRow>, 'value' | 'onChanged'> {
  readonly setting: Setting<boolean, StoredKey>;
  /** Stores the new value, for a setting that takes more than that. */
  readonly write?: (isOn: boolean) => Promise<void>;
}

/** A row that shows and changes one of the `settings`. */
export function SettingSwitch({ setting, write, ...row }: SettingSwitchProps) {
  const preferences = sl.get(preferencesToken);
  // A write that is passed in replaces the default one entirely, so it has to store the value
  // itself.
  const store = write ?? ((isOn) => setting.write(preferences, isOn));
  return (
    <SettingsToggleRow
      {...row}
      value={useListenable(preferences, setting.read)}
      onChanged={(isOn) => void storeSetting(store(isOn), sl.get(storageLossesToken))}
    />
  );
}

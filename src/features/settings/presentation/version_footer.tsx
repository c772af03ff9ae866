/*
 * Draws the version as a button that counts its taps, and above it a section with the region
 * preview once the count is high enough. The count lives in the component and is lost when it
 * unmounts, while the preview itself is stored in the preferences.
 */
import { useState } from 'react';
import { StoreRegion } from '#/config/store_region';
import { settings } from '#/core/preferences/settings';
import { preferencesToken } from '#/core/profile/profile_preferences';
import { GlobeIcon } from '#/design_system/icons/icons';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { tileColors } from '#/design_system/surfaces/tile_colors';
import { SettingsMessages } from '#/l10n/settings_messages';
import type { PackageInfo } from '#/platform/package_info/package_info';
import { sl } from '#/toolkit/locator';
import { SettingSwitch } from './setting_switch';
import styles from './version_footer.module.css';

const tapsToReveal = 7;

interface VersionFooterProps {
  readonly app: Pick<PackageInfo, 'version' | 'buildNumber'>;
}

/** The app's version. Testers who tap it seven times can see the app as another region's store has it. */
export function VersionFooter({ app }: VersionFooterProps) {
  const preferences = sl.get(preferencesToken);
  // A preview that is already on starts the count at 7, so that it can be switched off without
  // tapping again. This is looked at only on mounting: switching the preview off leaves the
  // section in place until the footer is mounted anew.
  const [taps, setTaps] = useState(StoreRegion.ukPreview(preferences) ? tapsToReveal : 0);
  return (
    <>
      {taps >= tapsToReveal && (
        <SettingsSection title={SettingsMessages.region}>
          <SettingSwitch
            setting={settings.previewsUk}
            write={(isOn) => StoreRegion.setUkPreview(preferences, isOn)}
            icon={GlobeIcon}
            iconBackground={tileColors.grey}
            title={SettingsMessages.ukPreview}
            description={SettingsMessages.ukPreviewBody}
            viewKey="settings_uk_preview"
          />
        </SettingsSection>
      )}
      <button
        type="button"
        className={styles.version}
        data-key="settings_app_version"
        onClick={() => setTaps(taps + 1)}
      >
        {SettingsMessages.settingsAppVersion(app.version, app.buildNumber)}
      </button>
    </>
  );
}

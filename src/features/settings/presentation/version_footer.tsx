import { useState } from 'react';
import { GlobeIcon } from '#/design_system/icons/icons';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { SettingsToggleRow } from '#/design_system/surfaces/settings_toggle_row';
import { tileColors } from '#/design_system/surfaces/tile_colors';
import { SettingsMessages } from '#/l10n/settings_messages';
import type { PackageInfo } from '#/platform/package_info/package_info';
import styles from './version_footer.module.css';

const tapsToReveal = 7;

interface VersionFooterProps {
  readonly app: Pick<PackageInfo, 'version' | 'buildNumber'>;
  /** As it is stored when the footer comes. */
  readonly ukPreview: boolean;
  readonly onUkPreviewChanged: (isOn: boolean) => void;
}

/** The app's version. Testers who tap it seven times can see the app as another region's store has it. */
export function VersionFooter({ app, ukPreview, onUkPreviewChanged }: VersionFooterProps) {
  const [taps, setTaps] = useState(ukPreview ? tapsToReveal : 0);
  const [isOn, setOn] = useState(ukPreview);
  return (
    <>
      {taps >= tapsToReveal && (
        <SettingsSection title={SettingsMessages.region}>
          <SettingsToggleRow
            icon={GlobeIcon}
            iconBackground={tileColors.grey}
            title={SettingsMessages.ukPreview}
            description={SettingsMessages.ukPreviewBody}
            value={isOn}
            viewKey="settings_uk_preview"
            onChanged={(isOn) => {
              setOn(isOn);
              onUkPreviewChanged(isOn);
            }}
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

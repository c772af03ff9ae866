/*
 * Lists the legal pages as rows and tells the parent which one was tapped. Opening the page is
 * left to onOpen.
 */
import { DocumentIcon } from '#/design_system/icons/icons';
import { SettingsRow } from '#/design_system/surfaces/settings_row';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { tileColors } from '#/design_system/surfaces/tile_colors';
import { SettingsMessages } from '#/l10n/settings_messages';
import type { LegalPage } from './open_legal_page';

/**
 * The rows appear in this order. The page's name also makes the row's keys, so 'privacy' becomes
 * settings_privacy: renaming one changes what the row is found by.
 */
const pages: readonly (readonly [LegalPage, string])[] = [
  ['privacy', SettingsMessages.privacyPolicy],
  ['terms', SettingsMessages.terms],
  ['eula', SettingsMessages.eula],
];

export function LegalSection({ onOpen }: { onOpen: (page: LegalPage) => void }) {
  return (
    <SettingsSection title={SettingsMessages.legal}>
      {pages.map(([page, title]) => (
        <SettingsRow
          key={page}
          icon={DocumentIcon}
          iconBackground={tileColors.grey}
          title={title}
          viewKey={`settings_${page}`}
          onTap={() => onOpen(page)}
        />
      ))}
    </SettingsSection>
  );
}

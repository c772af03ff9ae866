/*
 * Offers the choice between the cloud and files, once for saving and once for restoring. Both
 * exported choosers only supply texts and a direction, while the shared `Chooser` lays out the
 * rows and passes taps to the callbacks. Without a provider the cloud row is left out and files
 * remain.
 */
import type { CloudProvider } from '#/core/backup/transport/cloud_provider';
import { providerName } from '#/core/backup/transport/provider_name';
import { CloseIcon, CloudIcon, FolderIcon } from '#/design_system/icons/icons';
import { SettingsRow } from '#/design_system/surfaces/settings_row';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { tileColors } from '#/design_system/surfaces/tile_colors';
import { ZareriScaffold } from '#/design_system/surfaces/zareri_scaffold';
import { BackupMessages } from '#/l10n/backup_messages';
import styles from './backup_pages.module.css';

interface ChooserProps {
  /**
   * Null hides the cloud row, so `onCloud` can't be called then.
   */
  readonly provider: CloudProvider | null;
  readonly onClose: () => void;
  readonly onCloud: () => void;
  readonly onFiles: () => void;
}

/** Where a new backup goes. */
export function SaveChooser({ isOn, ...props }: ChooserProps & { readonly isOn: boolean }) {
  // Also called for a null provider, but the title made from it isn't shown then, since `Chooser`
  // leaves out the cloud row.
  const provider = providerName(props.provider);
  return (
    <Chooser
      {...props}
      title={BackupMessages.save}
      direction="to"
      cloud={{
        title: BackupMessages.backupToProvider(provider),
        subtitle: BackupMessages.automatic,
        value: isOn ? BackupMessages.on : undefined,
      }}
      files={{ title: BackupMessages.toFiles, subtitle: BackupMessages.toFilesBody }}
    />
  );
}

/** Which backup comes back. */
export function RestoreChooser(props: ChooserProps) {
  const provider = providerName(props.provider);
  return (
    <Chooser
      {...props}
      title={BackupMessages.restore}
      direction="from"
      cloud={{
        title: BackupMessages.backupFromProvider(provider),
        subtitle: BackupMessages.fromCloudBody,
      }}
      files={{ title: BackupMessages.fromFiles, subtitle: BackupMessages.fromFilesBody }}
    />
  );
}

/**
 * Spread straight into a `SettingsRow`, so these names have to match its props.
 */
interface RowTexts {
  readonly title: string;
  readonly subtitle: string;
  /**
   * Set only when saving with the cloud turned on. Otherwise the row shows no value, not even that
   * it is off.
   */
  readonly value?: string;
}

interface ChooserTexts {
  readonly title: string;
  /**
   * Goes into the view keys alone: 'to' gives `backup_to_cloud` and `backup_to_files`, 'from'
   * gives `backup_from_cloud` and `backup_from_files`. The visible words come from the texts.
   */
  readonly direction: 'to' | 'from';
  readonly cloud: RowTexts;
  readonly files: RowTexts;
}

/**
 * The texts are spread first and the fixed props follow, so a caller can't replace the icon, the
 * key or the tap handler through them.
 */
function Chooser({
  provider,
  onClose,
  onCloud,
  onFiles,
  title,
  direction,
  cloud,
  files,
}: ChooserProps & ChooserTexts) {
  return (
    <ZareriScaffold title={title} backIcon={CloseIcon} onBack={onClose}>
      <div className={styles.page}>
        <SettingsSection>
          {provider && (
            <SettingsRow
              {...cloud}
              icon={CloudIcon}
              iconBackground={tileColors.blue}
              viewKey={`backup_${direction}_cloud`}
              onTap={onCloud}
            />
          )}
          <SettingsRow
            {...files}
            icon={FolderIcon}
            iconBackground={tileColors.amber}
            viewKey={`backup_${direction}_files`}
            onTap={onFiles}
          />
        </SettingsSection>
      </div>
    </ZareriScaffold>
  );
}

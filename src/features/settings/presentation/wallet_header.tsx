/*
 * Shows the wallet's name with a button to edit it, which gets no handler while the name is empty;
 * `bdi` keeps a name written right to left from disturbing the text around it.
 */
import { IconButton } from '#/design_system/controls/icon_button';
import { EditIcon } from '#/design_system/icons/icons';
import { SettingsMessages } from '#/l10n/settings_messages';
import styles from './wallet_header.module.css';

interface WalletHeaderProps {
  readonly name: string;
  readonly onEdit: () => void;
}

export function WalletHeader({ name, onEdit }: WalletHeaderProps) {
  return (
    <div className={styles.header}>
      <h2 className={styles.name} data-key="settings_wallet_name">
        <bdi>{name}</bdi>
      </h2>
      <IconButton
        label={SettingsMessages.editWallet}
        icon={EditIcon}
        size={20}
        viewKey="settings_wallet_name_edit"
        onPressed={name === '' ? undefined : onEdit}
      />
    </div>
  );
}

/*
 * Draws a titled section with one row for each wallet of this device it is given. The caller picks
 * the wallets and the title, so the same component serves both the wallets not yet backed up and
 * those the user removed.
 */
import type { WalletBackupStatus } from '#/core/backup/sync/wallet_backup_status';
import { CoinType } from '#/core/coins/coin_type';
import { SettingsSection } from '#/design_system/surfaces/settings_section';
import { BackupRow } from './backup_row';
import { CoinTile } from './coin_tile';
import { MoreButton } from './more_button';
import { captionOfLocal } from './wallet_captions';

/**
 * Nothing is filtered here, and an empty list would still draw the section with its title, so the
 * caller should leave the component out in that case.
 */
interface LocalWalletsProps {
  readonly title: string;
  readonly wallets: readonly WalletBackupStatus[];
  /** Left out: there is nothing to choose for them. */
  readonly onMore?: (wallet: WalletBackupStatus) => void;
  readonly isBusy: boolean;
}

/** Wallets of this device that the backup lacks. */
export function LocalWallets({ title, wallets, onMore, isBusy }: LocalWalletsProps) {
  return (
    <SettingsSection title={title}>
      {wallets.map((wallet) => {
        const { coverage, displayName, needsAttention, walletId } = wallet;
        // Two different absences meet in the trailing button. Without `onMore` there is no button
        // at all. With it, the button is drawn but gets no handler while work is running, which
        // disables it. The caption is spread in as props, so `tone`, set after it, wins over a
        // tone the caption might carry.
        return (
          <BackupRow
            key={walletId}
            leading={<CoinTile coin={CoinType[coverage.coin]} coinName={coverage.coin} />}
            title={displayName}
            {...captionOfLocal(wallet)}
            tone={needsAttention ? 'warning' : 'quiet'}
            viewKey={`cloud_backup_local_${walletId}`}
            trailing={
              onMore && (
                <MoreButton
                  wallet={displayName}
                  viewKey={`cloud_backup_local_menu_${walletId}`}
                  onPressed={isBusy ? undefined : () => onMore(wallet)}
                />
              )
            }
          />
        );
      })}
    </SettingsSection>
  );
}

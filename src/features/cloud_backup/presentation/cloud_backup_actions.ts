import type { BackedUpWallet } from '#/core/backup/sync/backed_up_wallet';
import type { WalletBackupStatus } from '#/core/backup/sync/wallet_backup_status';

/** What the page can be asked for. What deletes something asks the person first. */
export interface CloudBackupActions {
  /** Left out: there is no way back. */
  readonly back?: () => void;
  readonly toggle: (isOn: boolean) => void;
  readonly backUpNow: () => void;
  readonly check: () => void;
  readonly openRestore: () => void;
  readonly manageBackedUp: (wallet: BackedUpWallet) => void;
  readonly addBack: (wallet: WalletBackupStatus) => void;
  readonly erase: () => void;
}

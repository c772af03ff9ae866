import { CoinType } from '#/core/coins/coin_type';
import { Value } from '#/toolkit/value';

export type SettingsStatus = 'initial' | 'loading' | 'loaded';

export type CloudBackupRowState = 'off' | 'on' | 'needsAttention';

export class SettingsState extends Value<{
  readonly status: SettingsStatus;
  readonly activeCoin: CoinType;
  readonly activeWalletId: string | null;
  /** Empty without a wallet. */
  readonly walletName: string;
  readonly biometricEnabled: boolean;
  readonly showBackupReminder: boolean;
  readonly sharedNotesEnabled: boolean;
  /** Whether this build has a cloud backup to offer. */
  readonly cloudBackupAvailable: boolean;
  readonly cloudBackup: CloudBackupRowState;
  /** Whether this build has a duress mode. */
  readonly duressAvailable: boolean;
  /** Null: not known yet. */
  readonly duressOn: boolean | null;
  /** It is set up, or there are decoys in the cloud backup that can be put back. */
  readonly duressHasDecoys: boolean;
  /** A sentence to show once. */
  readonly error: string | null;
}> {
  static override readonly oneShotFields = { error: null };

  static readonly initial = new SettingsState({
    status: 'initial',
    activeCoin: CoinType.zano,
    activeWalletId: null,
    walletName: '',
    biometricEnabled: false,
    showBackupReminder: false,
    sharedNotesEnabled: false,
    cloudBackupAvailable: false,
    cloudBackup: 'off',
    duressAvailable: false,
    duressOn: null,
    duressHasDecoys: false,
    error: null,
  });
}

/*
 * Collects the values of the settings state from the stores and services behind it, in two steps.
 * `readAtOnce` takes what can be had without waiting, and `readAll` waits for biometrics, cloud
 * backup and duress mode together, then combines them with a second `readAtOnce`. Cloud and duress
 * reads that fail are logged by the type of their error and replaced by plain fallbacks, so that
 * one unreadable source does not keep the rest from loading.
 */
import { CoinType } from '#/core/coins/coin_type';
import type { BiometricPreference } from '#/core/profile/biometric_preference';
import type { ActiveWalletStore } from '#/core/registry/active_wallet_store';
import type { WalletRegistry } from '#/core/registry/wallet_registry';
import type { SharedNotesSyncService } from '#/core/shared_notes/shared_notes_sync_service';
import { errorType } from '#/core/utils/error_type';
import { AppLogger } from '#/core/utils/logger';
import type { BackupReminderStore } from '#/core/wallet_data/backup_reminder_store';
import { SeedBackupCheck } from '#/core/wallet_data/seed_backup_check';
import type { DuressService } from '#/features/duress/domain/duress_service';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { CloudBackupStatus } from '../domain/cloud_backup_status';
import type { CloudBackupRowState, SettingsState } from './settings_state';

export interface SettingsSources {
  readonly clock: Pick<DeviceClock, 'now'>;
  readonly biometrics: Pick<BiometricPreference, 'isEnabled'>;
  readonly activeWallet: Pick<ActiveWalletStore, 'activeWalletId' | 'currentCoin'>;
  readonly registry: Pick<WalletRegistry, 'byId'>;
  readonly backupReminder: Pick<BackupReminderStore, 'isSnoozed' | 'snooze'>;
  readonly sharedNotes: Pick<SharedNotesSyncService, 'isEnabled'>;
  /** Null in a build without cloud backup. */
  readonly readCloudStatus: (() => Promise<CloudBackupStatus>) | null;
  /** Null in a build without duress mode. */
  readonly duress: Pick<DuressService, 'status'> | null;
  /** How many decoys the cloud backup has that this device lacks. */
  readonly restorableDecoys: () => Promise<number>;
}

/** What is in memory, so that the screen has its rows from its first frame on. */
export function readAtOnce({ activeWallet, registry, sharedNotes }: SettingsSources) {
  const { activeWalletId } = activeWallet;
  // Without a current coin the rows still need one to pick their capabilities by, so Zano stands
  // in, as in the initial state.
  const activeCoin = activeWallet.currentCoin ?? CoinType.zano;
  const record = activeWalletId === null ? null : registry.byId(activeWalletId);
  return {
    activeCoin,
    activeWalletId,
    walletName: record?.displayName ?? '',
    sharedNotesEnabled: activeWalletId !== null && sharedNotes.isEnabled(activeWalletId),
  };
}

export async function readAll(sources: SettingsSources): Promise<Partial<SettingsState>> {
  // The three reads run side by side. `readCloud` and `readDuress` catch their own errors; a
  // rejection of the biometric read passes on to the caller.
  const [biometricEnabled, cloud, duress] = await Promise.all([
    sources.biometrics.isEnabled(),
    readCloud(sources),
    readDuress(sources),
  ]);
  // The wallet may have been renamed meanwhile.
  const wallet = readAtOnce(sources);
  return {
    ...wallet,
    ...duress,
    biometricEnabled,
    cloudBackup: rowStateOf(cloud, sources.clock.now()),
    showBackupReminder: needsReminder(sources, wallet.activeWalletId, cloud),
  };
}

async function readCloud({ readCloudStatus }: SettingsSources): Promise<CloudBackupStatus | null> {
  try {
    // A build without cloud backup has no function to call, and its undefined becomes null, the
    // same answer as for a failed read.
    return (await readCloudStatus?.()) ?? null;
  } catch (error) {
    AppLogger.w(`Settings: cloud backup unreadable (${errorType(error)}).`);
    return null;
  }
}

function rowStateOf(cloud: CloudBackupStatus | null, now: number): CloudBackupRowState {
  // Covers both null and a backup that is switched off, so an unreadable backup has the row 'off'.
  if (!cloud?.enabled) {
    return 'off';
  }
  return cloud.needsAttention(now) ? 'needsAttention' : 'on';
}

function needsReminder(
  { backupReminder, registry }: SettingsSources,
  walletId: string | null,
  cloud: CloudBackupStatus | null,
): boolean {
  // The snooze is asked for last, and only for a wallet whose seed still needs a backup given what
  // the cloud holds.
  return (
    walletId !== null &&
    SeedBackupCheck.needsBackup(registry.byId(walletId), cloud) &&
    !backupReminder.isSnoozed(walletId)
  );
}

async function readDuress({ duress, restorableDecoys }: SettingsSources) {
  try {
    const state = duress ? (await duress.status()).state : 'none';
    // The decoys in the cloud are counted only if the mode exists and is not set up. With state
    // 'none' and 2 restorable decoys, `duressOn` is false but `duressHasDecoys` is true, so the
    // tap skips the setup.
    const hasRestorable = duress !== null && state === 'none' && (await restorableDecoys()) > 0;
    return { duressOn: state === 'on', duressHasDecoys: state !== 'none' || hasRestorable };
  } catch (error) {
    AppLogger.w(`Settings: duress state unreadable (${errorType(error)}).`);
    return { duressOn: false, duressHasDecoys: false };
  }
}

import { token } from '#/toolkit/locator';
import type { WalletRecord } from '../registry/wallet_record';
import type { WalletRegistry } from '../registry/wallet_registry';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';

/** What the check asks of the cloud backup's state. */
export interface CloudCoverage {
  readonly enabled: boolean;
  /** Whether the wallet's seed is safe there. */
  covers(walletId: string): boolean;
}

export interface SeedBackupNeed {
  readonly needsBackup: boolean;
  readonly cloudBackupOn: boolean;
}

/** Whether a wallet would be lost with this device. */
export class SeedBackupCheck {
  readonly #registry: WalletRegistry;
  /** Null when this build has no cloud backup to offer. */
  readonly readCloudStatus: (() => Promise<CloudCoverage>) | null;

  constructor(registry: WalletRegistry, readCloudStatus: (() => Promise<CloudCoverage>) | null) {
    this.#registry = registry;
    this.readCloudStatus = readCloudStatus;
  }

  static needsBackup(record: WalletRecord | null, cloud: CloudCoverage | null): boolean {
    return record !== null && !record.backupConfirmed && !cloud?.covers(record.id);
  }

  async forWallet(walletId: string): Promise<SeedBackupNeed> {
    const record = this.#registry.byId(walletId);
    if (!SeedBackupCheck.needsBackup(record, null)) {
      return { needsBackup: false, cloudBackupOn: false };
    }
    const cloud = await this.#cloudStatus();
    return {
      needsBackup: SeedBackupCheck.needsBackup(record, cloud),
      cloudBackupOn: cloud?.enabled ?? false,
    };
  }

  async #cloudStatus(): Promise<CloudCoverage | null> {
    try {
      return (await this.readCloudStatus?.()) ?? null;
    } catch (error) {
      AppLogger.w(`SeedBackupCheck: cloud status unreadable (${errorType(error)}).`);
      return null;
    }
  }
}

export const seedBackupCheckToken = token<SeedBackupCheck>('SeedBackupCheck');

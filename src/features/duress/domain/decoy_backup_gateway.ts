import type { CloudProvider } from '#/core/backup/transport/cloud_provider';
import { token } from '#/toolkit/locator';

/** What the cloud backup holds of the decoys. */
export interface DecoyBackupView {
  readonly provider: CloudProvider;
  readonly switchedOn: boolean;
  /** Something has yet to reach the backup, or to leave it. */
  readonly pending: boolean;
  /** How many decoys of the backup are not on this phone; 0 while switched off. */
  readonly restorable: number;
}

/** Acts for the real profile only: from a decoy, there is no backup to be seen. */
export interface DecoyBackupGateway {
  /** Null: there is no cloud backup. */
  view(): Promise<DecoyBackupView | null>;
  setSwitchedOn(isOn: boolean): Promise<void>;
  /** Answers how many wallets came back. */
  restoreMissing(): Promise<number>;
}

/** Registered where there is a cloud backup. */
export const decoyBackupGatewayToken = token<DecoyBackupGateway>('DecoyBackupGateway');

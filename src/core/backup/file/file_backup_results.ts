import { Value } from '#/toolkit/value';
import type { WalletRecord } from '../../registry/wallet_record';
import type { RestorePlan } from '../restore/restore_plan';

/** What a file holds, to be handed to `markSaved` once the file is safe. */
export class FileBackupReceipt extends Value<{
  readonly walletIds: readonly string[];
  /** Of the profile whose wallets they are. */
  readonly profileGeneration: number;
}> {}

export class FileBackupExported extends Value<{
  /** The whole file, sealed and read back. */
  readonly bytes: Uint8Array;
  readonly fileName: string;
  readonly receipt: FileBackupReceipt;
}> {}

/** Some wallets couldn't be read now. */
export class FileBackupIncomplete extends Value<{
  readonly unreadable: readonly WalletRecord[];
  /** How many wallets could be read. */
  readonly readable: number;
  /** Goes on without the unreadable ones. */
  readonly proceed: () => Promise<FileBackupExportResult>;
}> {
  override toString(): string {
    return `FileBackupIncomplete(${this.unreadable.length} unreadable, ${this.readable} readable)`;
  }
}

/** There is no phrase to save. */
export class FileBackupNothingToBackUp extends Value {}

/** The app has locked meanwhile, or another profile is loading. */
export class FileBackupInterrupted extends Value {}

export type FileBackupExportResult =
  FileBackupExported | FileBackupIncomplete | FileBackupNothingToBackUp | FileBackupInterrupted;

export interface FileBackupInfo {
  /** Milliseconds since 1970. */
  readonly createdAtMs: number;
}

/** An opened file, with the phrases in the clear. */
export class FileBackupContents {
  constructor(readonly plan: RestorePlan) {}
}

import type { BackgroundJobs } from '#/platform/jobs/background_jobs';
import type { JsonObject } from '../utils/json_object';
import type { JsonRecord } from '../utils/json_record';
import type { KeyFileForm } from './key_file';

/** What a wallet comes from. */
export interface WalletKeys {
  readonly mnemonic: string;
  readonly passphrase: string;
  /** Which of the phrase's keys are the wallet's, as restores and backups say it. */
  readonly derivation: JsonObject;
  /** No node has told yet whether it is the right one. */
  readonly isPresumed?: boolean;
  /** For chains that scan: nothing below it belongs to the wallet. */
  readonly restoreHeight?: number;
  /** The first address, of files that hold it. It may be empty. */
  readonly address?: string;
}

/** What a chain knows of its key files. */
export interface KeyFileKind<Keys extends WalletKeys = WalletKeys> extends KeyFileForm<Keys> {
  /** Derives what the wallet shows first, in the way of the wallet itself. */
  readonly firstAddress: (keys: WalletKeys, jobs: BackgroundJobs) => Promise<string>;
}

/** The part that the files of all chains have. */
export function phraseIn(payload: JsonRecord): Pick<WalletKeys, 'mnemonic' | 'passphrase'> {
  return { mnemonic: payload.text('mnemonic'), passphrase: payload.textOrNull('passphrase') ?? '' };
}

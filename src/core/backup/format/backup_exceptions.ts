import { AppException } from '../../error/exceptions';

/** What was sealed doesn't open: another key, or changed bytes. */
export class BackupCryptoException extends AppException {}

/** The content of a backup can't be used. */
export abstract class BackupFormatException extends AppException {}

/** These bytes are no backup, or no longer one. */
export class MalformedGenerationException extends BackupFormatException {}

/** A later version of the app wrote it, for readers that know more than this one. */
export class UnsupportedGenerationException extends BackupFormatException {
  constructor(neededVersion: number) {
    super(`generation requires reader v${neededVersion}, this app reads v${readerVersion}`);
  }
}

/** A section is missing, or isn't what was sealed. */
export class CorruptSectionException extends BackupFormatException {
  constructor(section: string, detail: string) {
    super(`section "${section}": ${detail}`);
  }
}

/** It was sealed under another keyset. */
export class KeysetMismatchException extends BackupFormatException {}

/** A record breaks the rules of its section. */
export class SectionRecordException extends AppException {
  constructor(
    readonly section: string,
    readonly recordId: string,
    readonly detail: string,
  ) {
    super(`SectionRecordException(${section}/${recordId}): ${detail}`);
  }
}

export class SeedRecordException extends AppException {}

/** The version of readers that this app is. */
export const readerVersion = 1;

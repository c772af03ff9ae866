import { AppException } from '../../error/exceptions';

/** A file in the outbox is no sealed phrase, or no longer one. */
export class MalformedOutboxEntryException extends AppException {
  constructor(path: string, reason: string) {
    super(`MalformedOutboxEntryException(${path}: ${reason})`);
  }
}

/** An entry was sealed under another keyset. */
export class KeysetMismatchOutboxException extends AppException {
  constructor(entryId: string, sealedUnder: string, offered: string) {
    super(`KeysetMismatchOutboxException(${entryId}: sealed under ${sealedUnder}, have ${offered})`);
  }
}

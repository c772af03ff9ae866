import { DatabaseError } from '#/platform/databases/databases';

/** The library gives only a message, and these are the ones that tell a caller something. */
const faults: ReadonlyArray<readonly [message: RegExp, code: string]> = [
  [/^(?:UNIQUE|NOT NULL|CHECK|FOREIGN KEY) constraint failed(?:: .*)?$/s, 'Constraint'],
  [/^(?:database disk image is malformed|file is not a database|malformed database schema.*)$/s, 'Damaged'],
  [/^database or disk is full$/, 'Full'],
  [/^disk I\/O error$/, 'Io'],
  [/^(?:database is locked|database table is locked.*)$/s, 'Locked'],
  [/^attempt to write a readonly database$/, 'ReadOnly'],
  [/^unable to open database file$/, 'CannotOpen'],
  [/^(?:column index out of range|datatype mismatch|Unsupported type for binding: "\w+")$/, 'Value'],
];

/** Other messages name nothing but the file's real place. */
export function openError(error: unknown): DatabaseError {
  if (error instanceof DatabaseError) {
    return error;
  }
  const { message, code } = error as NodeJS.ErrnoException;
  const known = codeOf(message);
  if (known) {
    return new DatabaseError(known, message);
  }
  const reason = code ? ` (${code})` : '';
  return new DatabaseError('CannotOpen', `The database file can not be opened${reason}.`);
}

/** Before values are bound, the message can quote nothing but the statement. */
export function preparationError(error: unknown): DatabaseError {
  const { message } = error as Error;
  return new DatabaseError(codeOf(message) ?? 'Statement', message);
}

/** Later the message may quote a value, so only those that can't are passed on. */
export function runError(error: unknown): DatabaseError {
  if (error instanceof DatabaseError) {
    return error;
  }
  const { message } = error as Error;
  const code = codeOf(message);
  return code ? new DatabaseError(code, message) : new DatabaseError('Failed', 'The statement failed.');
}

function codeOf(message: string): string | undefined {
  return faults.find(([pattern]) => pattern.test(message))?.[1];
}

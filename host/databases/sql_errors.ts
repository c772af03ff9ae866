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
];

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

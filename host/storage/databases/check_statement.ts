import { DatabaseError } from '#/platform/databases/databases';

/** Texts, quoted names and comments, in which anything may stand. */
const opaque = /'(?:[^']|'')*'|"(?:[^"]|"")*"|`[^`]*`|\[[^\]]*\]|--[^\n]*|\/\*[\s\S]*?(?:\*\/|$)/g;

export interface CheckedStatement {
  /** Whether it inserts, updates or deletes. */
  readonly changesRows: boolean;
}

/**
 * Refuses what would do something else than it says: of several statements only the first would run, a
 * transaction would take in what other callers do, and some statements write to any file of the user.
 */
export function checkStatement(sql: string): CheckedStatement {
  const bare = sql.replace(opaque, ' ').trim().toLowerCase();
  if (/;\s*[^\s;]/.test(bare) && !/^create\s+(temp\w*\s+)?trigger\b/.test(bare)) {
    throw new DatabaseError('SeveralStatements', 'Only one statement can run at a time.');
  }
  if (/^(begin|commit|end|rollback|savepoint|release)\b/.test(bare)) {
    throw new DatabaseError('Transaction', 'A transaction is made with "transaction" or "batch".');
  }
  if (/^attach\b|^vacuum\b.*\binto\b/s.test(bare)) {
    throw new DatabaseError('OutsideDatabase', 'A statement can not reach another file.');
  }
  return { changesRows: /^(insert|replace|update|delete|with)\b/.test(bare) };
}

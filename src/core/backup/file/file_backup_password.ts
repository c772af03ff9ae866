export type FileBackupPasswordProblem = 'tooShort' | 'tooLong';

const fewestCharacters = 8;
const mostCharacters = 256;

export const FileBackupPassword = {
  /** Null: it can protect a file. */
  check(password: string): FileBackupPasswordProblem | null {
    const { length } = [...FileBackupPassword.normalise(password)];
    if (length < fewestCharacters) {
      return 'tooShort';
    }
    return length > mostCharacters ? 'tooLong' : null;
  },

  /** Whether both open the same files. */
  same: (a: string, b: string): boolean =>
    FileBackupPassword.normalise(a) === FileBackupPassword.normalise(b),

  /** Keyboards write the same character in different ways. */
  normalise: (password: string): string => password.normalize('NFKC'),
};

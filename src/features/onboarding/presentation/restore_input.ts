/** What the user has typed into the restore form. Holds the recovery phrase: never log it. */
export interface RestoreInput {
  readonly phrase: string;
  readonly passphrase: string;
  readonly creationDate: Date | null;
  /** Digits only; empty when the user knows none. */
  readonly birthdayHeight: string;
}

export const emptyRestoreInput: RestoreInput = {
  phrase: '',
  passphrase: '',
  creationDate: null,
  birthdayHeight: '',
};

import { Value } from '#/toolkit/value';

export class RestoreWalletStarted extends Value {}

/** Another PIN shall be chosen in place of the one that was to be confirmed. */
export class RestoreWalletPinDropped extends Value {}

export class RestoreWalletSubmitted extends Value<{
  readonly phrase: string;
  /** Taken as it was typed, blanks included. */
  readonly passphrase: string;
  /** Both PINs are empty where the app has one already. */
  readonly pin: string;
  readonly confirmPin: string;
  readonly creationDate: Date | null;
  readonly restoreHeight: number | null;
}> {
  static override readonly secretFields = ['phrase', 'passphrase', 'pin', 'confirmPin'];
}

export type RestoreWalletEvent = RestoreWalletStarted | RestoreWalletPinDropped | RestoreWalletSubmitted;

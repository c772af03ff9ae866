/*
 * Gives each request to CloudRestoreBloc a class of its own, by which the bloc finds the handler.
 */
import { Value } from '#/toolkit/value';

export class CloudRestoreStarted extends Value {}

export class CloudRestoreRetryRequested extends Value {}

export class CloudRestoreConfirmed extends Value {}

export class CloudRestorePinSubmitted extends Value<{
  readonly pin: string;
  readonly confirmation: string;
}> {
  /**
   * The confirmation repeats the PIN, so both are listed. Another secret field would have to be
   * added here by name.
   */
  static override readonly secretFields = ['pin', 'confirmation'];
}

export class CloudRestorePinCancelled extends Value {}

export class CloudRestoreStopRequested extends Value {}

export type CloudRestoreEvent =
  | CloudRestoreStarted
  | CloudRestoreRetryRequested
  | CloudRestoreConfirmed
  | CloudRestorePinSubmitted
  | CloudRestorePinCancelled
  | CloudRestoreStopRequested;

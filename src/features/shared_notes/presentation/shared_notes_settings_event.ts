/*
 * What can be asked of the shared notes bloc, as plain values handled by their class. Most come
 * from the view, the load comes from the page, and the bloc adds the biometric request itself when
 * the switch is turned on.
 */
import { Value } from '#/toolkit/value';

export class SharedNotesLoadRequested extends Value {}

export class SharedNotesAuthorChanged extends Value<{ text: string }> {}

export class SharedNotesToggled extends Value<{ isOn: boolean }> {}

export class SharedNotesReauthWithBiometrics extends Value {}

export class SharedNotesReauthWithPin extends Value<{ pin: string }> {
  static override readonly secretFields = ['pin'];
}

export class SharedNotesReauthCancelled extends Value {}

export type SharedNotesSettingsEvent =
  | SharedNotesLoadRequested
  | SharedNotesAuthorChanged
  | SharedNotesToggled
  | SharedNotesReauthWithBiometrics
  | SharedNotesReauthWithPin
  | SharedNotesReauthCancelled;

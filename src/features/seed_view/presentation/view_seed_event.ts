/*
 * What the screen can tell its bloc, from opening to leaving. Most events carry nothing but their
 * type; the others bring the PIN, the state of the acknowledgement or the field to show or hide.
 */
import { Value } from '#/toolkit/value';
import type { SecretField } from './view_seed_state';

export class ViewSeedStarted extends Value {}

export class ViewSeedReauthWithPassword extends Value<{ pin: string }> {
  static override readonly secretFields = ['pin'];
}

export class ViewSeedReauthWithBiometrics extends Value {}

export class ViewSeedConfirmToggled extends Value<{ confirmed: boolean }> {}

export class ViewSeedRevealRequested extends Value {}

export class ViewSeedSecretToggled extends Value<{ field: SecretField }> {}

export class ViewSeedPhraseCopied extends Value {}

/** Nobody looks any more. */
export class ViewSeedCleared extends Value {}

/**
 * The bloc's constructor registers a handler for each of these, so a new member needs one there as
 * well.
 */
export type ViewSeedEvent =
  | ViewSeedStarted
  | ViewSeedReauthWithPassword
  | ViewSeedReauthWithBiometrics
  | ViewSeedConfirmToggled
  | ViewSeedRevealRequested
  | ViewSeedSecretToggled
  | ViewSeedPhraseCopied
  | ViewSeedCleared;

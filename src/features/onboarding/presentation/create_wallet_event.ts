import { Value } from '#/toolkit/value';

export class CreateWalletStarted extends Value {}

/** The first of the two times that a new PIN is entered. */
export class CreateWalletPinEntered extends Value<{ readonly pin: string }> {
  static override readonly secretFields = ['pin'];
}

export class CreateWalletPinSubmitted extends Value<{ readonly pin: string; readonly confirmation: string }> {
  static override readonly secretFields = ['pin', 'confirmation'];
}

export type CreateWalletEvent = CreateWalletStarted | CreateWalletPinEntered | CreateWalletPinSubmitted;

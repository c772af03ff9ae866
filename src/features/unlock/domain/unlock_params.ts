/*
 * Carries one unlock request, with the PIN listed as a secret field.
 */
import { Value } from '#/toolkit/value';

export class UnlockParams extends Value<{
  readonly pin: string | null;
  readonly useBiometrics: boolean;
  readonly walletId: 'primary';
}> {
  static override readonly secretFields = ['pin'];
}

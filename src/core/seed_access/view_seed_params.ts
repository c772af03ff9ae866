/*
 * Carries one request to view a seed: the wallet, and how the person proves who they are.
 */
import { Value } from '#/toolkit/value';

export class ViewSeedParams extends Value<{
  walletId: string;
  pin: string | null;
  biometric: boolean;
}> {
  /**
   * A field added later that holds a secret belongs in this list too.
   */
  static override readonly secretFields = ['pin'];
}

import type { PinCooldown } from '#/core/security/pin_cooldown';
import { WalletKeyMaterial } from '#/core/wallet/wallet_key_material';
import { Value } from '#/toolkit/value';

/**
 * - prompt, authenticating: the person proves who they are
 * - confirm, revealing: they say that they know the risk
 * - withheld: the wallet has nothing to show
 */
export type ViewSeedStatus = 'prompt' | 'authenticating' | 'confirm' | 'revealing' | 'revealed' | 'withheld';

/** What is masked until the user wants to see it. */
export type SecretField = 'seed' | 'passphrase' | 'secretViewKey' | 'secretSpendKey';

export class ViewSeedState extends Value<{
  status: ViewSeedStatus;
  /** Whether biometrics are available is known. */
  biometricChecked: boolean;
  biometricAvailable: boolean;
  /** The last biometric attempt failed or was cancelled. */
  biometricFailed: boolean;
  /** The risk is acknowledged. */
  confirmed: boolean;
  errorMessage: string | null;
  pinCooldown: PinCooldown | null;
  material: WalletKeyMaterial;
  /** What is not masked any more. */
  revealed: ReadonlySet<SecretField>;
}> {
  static override readonly secretFields = ['material'];
  static override readonly oneShotFields = { errorMessage: null };

  static readonly initial = new ViewSeedState({
    status: 'prompt',
    biometricChecked: false,
    biometricAvailable: false,
    biometricFailed: false,
    confirmed: false,
    errorMessage: null,
    pinCooldown: null,
    material: new WalletKeyMaterial(),
    revealed: new Set(),
  });

  get seedWords(): readonly string[] {
    return this.material.seedWords;
  }

  isRevealed(field: SecretField): boolean {
    return this.revealed.has(field);
  }
}

import { toBase64Url } from '#/toolkit/base64';
import { token } from '#/toolkit/locator';
import { type SecureRandom, secureRandom } from '../crypto/secure_random';

export class SecretGenerator {
  constructor(readonly random: SecureRandom = secureRandom) {}

  /** The password of a new wallet's file: 44 characters that nobody has to remember. */
  walletPassword(): string {
    return toBase64Url(this.random(32));
  }
}

export const secretGeneratorToken = token<SecretGenerator>('SecretGenerator');

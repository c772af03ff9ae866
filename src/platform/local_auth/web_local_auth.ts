import { base64urlnopad } from '@scure/base';
import type { Preferences } from '../preferences/preferences';
import { type BiometricType, type LocalAuth, LocalAuthError } from './local_auth';

/** Which credential of this computer stands for the app. An id is no secret: it opens nothing by itself. */
const credentialKey = 'local_auth_credential';
const userKey = 'local_auth_user';

const userVerified = 0x04;

type TextPreferences = Pick<Preferences, 'getString' | 'setString'>;

/**
 * The computer's own authenticator (Windows Hello, Touch ID), asked through WebAuthn. It needs a page at
 * "localhost": at a bare IP address the browser refuses every request.
 *
 * The browser words the prompt itself, so `reason` is not shown.
 */
export class WebLocalAuth implements LocalAuth {
  readonly #preferences: TextPreferences;
  #refusals = 0;

  constructor(preferences: TextPreferences) {
    this.#preferences = preferences;
  }

  async isDeviceSupported(): Promise<boolean> {
    return (
      typeof PublicKeyCredential !== 'undefined' &&
      (await PublicKeyCredential.isUserVerifyingPlatformAuthenticatorAvailable())
    );
  }

  canCheckBiometrics(): Promise<boolean> {
    return this.isDeviceSupported();
  }

  async availableBiometrics(): Promise<BiometricType[]> {
    return (await this.isDeviceSupported()) ? ['strong'] : [];
  }

  async authenticate({ biometricOnly }: { reason: string; biometricOnly: boolean }): Promise<boolean> {
    if (biometricOnly) {
      // The authenticator also takes the computer's PIN or password and never tells a page which it was.
      throw new LocalAuthError('This device cannot ask for a biometric alone.');
    }
    for (;;) {
      await pageInSight();
      try {
        const confirmed = await this.#ask();
        this.#refusals = 0;
        return confirmed;
      } catch (error) {
        if (!(error instanceof DOMException && error.name === 'NotAllowedError')) {
          throw new LocalAuthError(`The device could not ask: ${error}`, { cause: error });
        }
        // A prompt that ran out while the app was away is shown again on return.
        if (document.visibilityState === 'visible') {
          this.#refusals += 1;
          return false;
        }
      }
    }
  }

  /**
   * A credential that was deleted in the system's settings looks like a refusal, by design. After two refusals
   * in a row the next prompt therefore makes a new one, which asks the person just the same.
   */
  async #ask(): Promise<boolean> {
    const credentialId = this.#preferences.getString(credentialKey);
    return credentialId !== null && this.#refusals < 2 ? this.#confirm(credentialId) : this.#register();
  }

  async #confirm(credentialId: string): Promise<boolean> {
    const credential = await navigator.credentials.get({
      publicKey: {
        challenge: crypto.getRandomValues(new Uint8Array(32)),
        allowCredentials: [{ type: 'public-key', id: decodeId(credentialId), transports: ['internal'] }],
        userVerification: 'required',
      },
    });
    const response = (credential as PublicKeyCredential | null)?.response as
      | AuthenticatorAssertionResponse
      | undefined;
    return response !== undefined && isVerified(response.authenticatorData);
  }

  async #register(): Promise<boolean> {
    const credential = (await navigator.credentials.create({
      publicKey: {
        challenge: crypto.getRandomValues(new Uint8Array(32)),
        rp: { name: 'Rivevir Ovuvor' },
        user: { id: await this.#userId(), name: 'Rivevir Ovuvor', displayName: 'Rivevir Ovuvor' },
        pubKeyCredParams: [
          { type: 'public-key', alg: -7 },
          { type: 'public-key', alg: -257 },
        ],
        authenticatorSelection: { authenticatorAttachment: 'platform', userVerification: 'required' },
      },
    })) as PublicKeyCredential | null;
    if (!credential) {
      return false;
    }
    const response = credential.response as AuthenticatorAttestationResponse;
    await this.#preferences.setString(credentialKey, base64urlnopad.encode(new Uint8Array(credential.rawId)));
    return isVerified(response.getAuthenticatorData());
  }

  /** The same at each registration, so that a new credential takes the old one's place. */
  async #userId(): Promise<Uint8Array<ArrayBuffer>> {
    const known = this.#preferences.getString(userKey);
    if (known !== null) {
      return decodeId(known);
    }
    const id = crypto.getRandomValues(new Uint8Array(16));
    await this.#preferences.setString(userKey, base64urlnopad.encode(id));
    return id;
  }
}

function decodeId(text: string): Uint8Array<ArrayBuffer> {
  return new Uint8Array(base64urlnopad.decode(text));
}

/** The flags follow the 32 bytes of the page's hashed name. */
function isVerified(authenticatorData: ArrayBuffer): boolean {
  return ((new Uint8Array(authenticatorData)[32] ?? 0) & userVerified) !== 0;
}

function pageInSight(): Promise<void> {
  return new Promise((resolve) => {
    if (document.visibilityState === 'visible') {
      resolve();
    } else {
      document.addEventListener('visibilitychange', () => resolve(), { once: true });
    }
  });
}

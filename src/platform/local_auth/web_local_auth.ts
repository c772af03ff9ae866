import { fromBase64, toBase64Url } from '#/toolkit/base64';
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
  /** The authenticator also takes the computer's PIN or password and never tells a page which it was. */
  readonly canAskForBiometricOnly = false;
  readonly #preferences: TextPreferences;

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

  enrol(): Promise<boolean> {
    return askInSight(() => this.#register());
  }

  /** A credential that was deleted in the system's settings looks like a refusal, by design, until `enrol`. */
  async authenticate({ biometricOnly }: { reason: string; biometricOnly: boolean }): Promise<boolean> {
    if (biometricOnly) {
      throw new LocalAuthError('This device can not ask for a biometric alone.');
    }
    const credentialId = this.#preferences.getString(credentialKey);
    if (credentialId === null) {
      throw new LocalAuthError('Nobody is enrolled on this device.');
    }
    return askInSight(() => confirm(credentialId));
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
    const response = credential?.response as AuthenticatorAttestationResponse | undefined;
    if (!credential || !response || !isVerified(response.getAuthenticatorData())) {
      return false;
    }
    await this.#keep(credentialKey, new Uint8Array(credential.rawId));
    return true;
  }

  /** The same at each registration, so that a new credential takes the old one's place. */
  async #userId(): Promise<Uint8Array<ArrayBuffer>> {
    const known = this.#preferences.getString(userKey);
    if (known !== null) {
      return decodeId(known);
    }
    const id = crypto.getRandomValues(new Uint8Array(16));
    await this.#keep(userKey, id);
    return id;
  }

  /** An id that the disk refuses counts until the app ends: this person has not been turned away. */
  async #keep(key: string, id: Uint8Array): Promise<void> {
    try {
      await this.#preferences.setString(key, encodeId(id));
    } catch (error) {
      console.warn(`Who unlocks with the device was not stored: ${error}`);
    }
  }
}

/** A prompt that ran out while the app was away is shown again on return. */
async function askInSight(ask: () => Promise<boolean>): Promise<boolean> {
  for (;;) {
    await pageInSight();
    try {
      return await ask();
    } catch (error) {
      if (!(error instanceof DOMException && error.name === 'NotAllowedError')) {
        throw new LocalAuthError(`The device could not ask: ${error}`, { cause: error });
      }
      if (document.visibilityState === 'visible') {
        return false;
      }
    }
  }
}

async function confirm(credentialId: string): Promise<boolean> {
  const credential = (await navigator.credentials.get({
    publicKey: {
      challenge: crypto.getRandomValues(new Uint8Array(32)),
      allowCredentials: [{ type: 'public-key', id: decodeId(credentialId), transports: ['internal'] }],
      userVerification: 'required',
    },
  })) as PublicKeyCredential | null;
  const response = credential?.response as AuthenticatorAssertionResponse | undefined;
  return response !== undefined && isVerified(response.authenticatorData);
}

/** URL-safe base64 without its padding, as WebAuthn itself writes ids. */
function encodeId(id: Uint8Array): string {
  return toBase64Url(id).replaceAll('=', '');
}

function decodeId(text: string): Uint8Array<ArrayBuffer> {
  const padding = '='.repeat(-text.length & 3);
  return fromBase64(text.replaceAll('-', '+').replaceAll('_', '/') + padding);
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

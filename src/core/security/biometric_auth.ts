import type { LocalAuth } from '#/platform/local_auth/local_auth';
import { token } from '#/toolkit/locator';
import { AuthException } from '../error/exceptions';
import { AppLogger } from '../utils/logger';

/** What the device offers, for texts and icons. */
export type BiometricKind = 'face' | 'fingerprint' | 'none';

interface BiometricOptions {
  /** The device's own PIN or password does not count. */
  readonly biometricOnly?: boolean;
}

/** The device's prompt that proves the person is there. It guards actions and holds no secret itself. */
export class BiometricAuth {
  readonly #localAuth: LocalAuth;

  constructor(localAuth: LocalAuth) {
    this.#localAuth = localAuth;
  }

  /** Whether `authenticate` with the same options can succeed on this device. */
  isAvailable({ biometricOnly = false }: BiometricOptions = {}): Promise<boolean> {
    const localAuth = this.#localAuth;
    return orElse(false, 'Biometric availability check failed', async () => {
      const isOffered = localAuth.canAskForBiometricOnly || !biometricOnly;
      return isOffered && (await localAuth.isDeviceSupported()) && (await localAuth.canCheckBiometrics());
    });
  }

  kind(): Promise<BiometricKind> {
    return orElse<BiometricKind>('none', 'Biometric kind check failed', async () => {
      const types = await this.#localAuth.availableBiometrics();
      if (types.includes('face')) {
        return 'face';
      }
      return types.length > 0 ? 'fingerprint' : 'none';
    });
  }

  /** False also when the person cancels or the device can't ask. */
  authenticate(reason: string, { biometricOnly = false }: BiometricOptions = {}): Promise<boolean> {
    return askPerson(() => this.#localAuth.authenticate({ reason, biometricOnly }));
  }

  /** Asks like `authenticate`, and accepts this person from now on: only for someone who has proved the PIN. */
  enrol(reason: string): Promise<boolean> {
    return askPerson(() => this.#localAuth.enrol({ reason }));
  }

  /** Runs the action only after a confirmation. */
  async gate<T>(action: () => Promise<T>): Promise<T> {
    if (!(await this.authenticate('Authenticate to unlock your wallet'))) {
      throw new AuthException('Biometric authentication failed or was cancelled.');
    }
    return action();
  }
}

function askPerson(ask: () => Promise<boolean>): Promise<boolean> {
  return orElse(false, 'Biometric authentication error', ask);
}

/** A device that refuses gives the fallback; our own mistakes pass through. */
async function orElse<T>(fallback: T, message: string, ask: () => Promise<T>): Promise<T> {
  try {
    return await ask();
  } catch (error) {
    if (error instanceof TypeError || error instanceof ReferenceError) {
      throw error;
    }
    AppLogger.w(`${message}: ${error}`);
    return fallback;
  }
}

export const biometricAuthToken = token<BiometricAuth>('BiometricAuth');

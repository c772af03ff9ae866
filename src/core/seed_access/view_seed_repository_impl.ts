/*
 * Confirms that the right person is there, by PIN or biometrics, and fetches the secrets from the
 * reveal source. It holds no state between calls, so the order, first the check and then the
 * fetch, is up to the caller. Errors that the user can be told about come back as failures; others
 * are thrown on.
 */
import { WalletMessages } from '#/l10n/wallet_messages';
import { NetworkException, RpcException, ServerException, WalletException } from '../error/exceptions';
import { AuthFailure, type Failure, NetworkFailure, ServerFailure } from '../error/failures';
import { fail, ok, type Result } from '../error/result';
import { sentenceFor } from '../lifecycle/sentence_for';
import { WalletRefusedFailure } from '../lifecycle/wallet_refused_failure';
import type { ProfileVault } from '../profile/profile_vault';
import type { BiometricAuth } from '../security/biometric_auth';
import type { SecureStorage } from '../storage/secure_storage';
import { errorType } from '../utils/error_type';
import { AppLogger } from '../utils/logger';
import type { SeedRevealSource } from './seed_reveal_source';
import type { ViewSeedRepository } from './view_seed_repository';
import type { WalletSecrets } from './wallet_secrets';

interface ViewSeedRepositoryParts {
  readonly storage: SecureStorage;
  readonly biometricAuth: BiometricAuth;
  readonly source: SeedRevealSource;
  readonly vault: ProfileVault;
  readonly verifyPin: (pin: string) => Promise<Result<void>>;
}

/** The device's own PIN is no proof: others may know it. */
const biometricOnly = true;

export class ViewSeedRepositoryImpl implements ViewSeedRepository {
  readonly #parts: ViewSeedRepositoryParts;

  constructor(parts: ViewSeedRepositoryParts) {
    this.#parts = parts;
  }

  /**
   * The flag alone picks the path: with biometrics chosen, a PIN that is passed along is ignored.
   * The result of the PIN check is returned as it is, so a wait in its failure reaches the screen.
   */
  async reauthenticate(pin: string | null, biometric: boolean): Promise<Result<void>> {
    const { biometricAuth, verifyPin } = this.#parts;
    if (!biometric) {
      return verifyPin(pin ?? '');
    }
    const reason = 'Authenticate to view your seed and keys';
    return (await biometricAuth.authenticate(reason, { biometricOnly }))
      ? ok()
      : fail(new AuthFailure('Authentication failed or was cancelled.'));
  }

  /**
   * The key id is read from the vault at each call, so after a change of profile the setting of
   * the new one counts. The order matters too: with the setting off, the device isn't asked.
   */
  async canUseBiometrics(): Promise<boolean> {
    const { storage, biometricAuth, vault } = this.#parts;
    return (
      (await storage.isBiometricEnabled(vault.loadedBiometricKeyId)) &&
      (await biometricAuth.isAvailable({ biometricOnly }))
    );
  }

  async fetchSeed(walletId: string): Promise<Result<WalletSecrets>> {
    try {
      return ok(await this.#parts.source.fetch(walletId));
    } catch (error) {
      const failure = knownFailure(error);
      // An error without a known failure is thrown on, so that a bug doesn't pass for a refusal.
      if (!failure) {
        throw error;
      }
      // Logs only the type of the error, which keeps engine messages out of the log.
      AppLogger.e(`Seed reveal: failed (${errorType(error)}).`);
      return fail(failure);
    }
  }
}

/**
 * Null means that the caller has to throw the error on. The first match wins, so the order would
 * matter if one of these classes came to extend another. A `WalletException` goes through
 * `sentenceFor`, with the general sentence to fall back on, because its message may be engine
 * text: "silent" ends up as "Couldn't open that wallet. Please try again."
 */
function knownFailure(error: unknown): Failure | null {
  if (error instanceof WalletException) {
    return new WalletRefusedFailure(sentenceFor(error, WalletMessages.notOpened));
  }
  if (error instanceof RpcException) {
    return new ServerFailure(error.message);
  }
  if (error instanceof ServerException) {
    return new ServerFailure(error.message, error.statusCode);
  }
  return error instanceof NetworkException ? new NetworkFailure(error.message) : null;
}

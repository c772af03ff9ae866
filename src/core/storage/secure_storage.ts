import type { Device } from '#/platform/device';
import { type SecretStore, SecretStoreError } from '#/platform/secret_store/secret_store';
import { token } from '#/toolkit/locator';
import { CoinType } from '../coins/coin_type';
import { SecureStorageUnavailableException } from '../error/exceptions';
import { PinAttemptLimiter } from '../security/pin_attempt_limiter';

export type PinSlotName = 'primary' | 's1' | 's2';

const pinAttemptsKey = 'pin_attempt_state_v1';
/** The wallet's id follows. */
const passwordKey = 'wallet_password_';
const filePathKey = 'wallet_file_';
/** All that is stored for one id. */
const credentialKinds = [
  'wallet_file',
  'wallet_password',
  'wallet_biometric',
  'wallet_coin',
  'pin_hash',
  'wallet_profile',
];

interface StoredWallets {
  readonly withFilePath: ReadonlySet<string>;
  readonly withPassword: ReadonlySet<string>;
}

/**
 * The one gate to the device's secret store. Its keys are shared by all profiles: what belongs to one of them has
 * an id in its key. Reads answer null for "absent" and throw a `SecureStorageUnavailableException` for "unreadable".
 */
export class SecureStorage {
  /** The app's one limiter: whatever checks or changes a PIN goes through it. */
  readonly pinAttempts: PinAttemptLimiter;
  readonly #store: SecretStore;

  constructor({ secretStore, clock }: Pick<Device, 'secretStore' | 'clock'>) {
    this.#store = secretStore;
    this.pinAttempts = new PinAttemptLimiter(
      {
        read: () => this.read(pinAttemptsKey),
        write: (state) => this.write(pinAttemptsKey, state),
        clear: () => this.delete(pinAttemptsKey),
      },
      clock,
    );
  }

  read(key: string): Promise<string | null> {
    return this.#store.read(key).catch(rethrowUnavailable);
  }

  contains(key: string): Promise<boolean> {
    return this.#store.contains(key).catch(rethrowUnavailable);
  }

  write(key: string, value: string): Promise<void> {
    return this.#store.write(key, value);
  }

  delete(key: string): Promise<void> {
    return this.#store.delete(key);
  }

  /** The ids of all wallets, of every profile. The path is stored before a wallet is made, the password after that. */
  async storedWallets(): Promise<StoredWallets> {
    const keys = await this.#store.keys().catch(rethrowUnavailable);
    return { withFilePath: idsAfter(filePathKey, keys), withPassword: idsAfter(passwordKey, keys) };
  }

  readWalletPassword(walletId: string): Promise<string | null> {
    return this.read(passwordKey + walletId);
  }

  async readWalletCoin(walletId: string): Promise<CoinType | null> {
    return CoinType.byName(await this.read(`wallet_coin_${walletId}`));
  }

  saveWalletPassword(walletId: string, password: string): Promise<void> {
    return this.write(passwordKey + walletId, password);
  }

  deleteWalletPassword(walletId: string): Promise<void> {
    return this.delete(passwordKey + walletId);
  }

  saveWalletFilePath(walletId: string, path: string): Promise<void> {
    return this.write(filePathKey + walletId, path);
  }

  saveWalletCoin(walletId: string, coin: CoinType): Promise<void> {
    return this.write(`wallet_coin_${walletId}`, coin.name);
  }

  hasPin(slot: PinSlotName): Promise<boolean> {
    return this.contains(`pin_hash_${slot}`);
  }

  /** Waits for a running PIN check. Clears the failures of earlier checks unless told otherwise. */
  savePinHash(slot: PinSlotName, record: string, options?: { resetBudget?: boolean }): Promise<void> {
    return this.pinAttempts.replaceCredentials(() => this.write(`pin_hash_${slot}`, record), options);
  }

  deletePinHash(slot: PinSlotName): Promise<void> {
    return this.pinAttempts.replaceCredentials(() => this.delete(`pin_hash_${slot}`));
  }

  /** `id` is "primary" for the real profile, else the id of the decoy profile. */
  async isBiometricEnabled(id: string): Promise<boolean> {
    try {
      return (await this.read(`wallet_biometric_${id}`)) === 'true';
    } catch (error) {
      if (error instanceof SecureStorageUnavailableException) {
        return false;
      }
      throw error;
    }
  }

  setBiometricEnabled(id: string, enabled: boolean): Promise<void> {
    return this.write(`wallet_biometric_${id}`, String(enabled));
  }

  /** With "primary" the app PIN goes too: the app returns to its first run. */
  async deleteWalletCredentials(id: string): Promise<void> {
    const deleteAll = async () => {
      for (const kind of credentialKinds) {
        await this.delete(`${kind}_${id}`);
      }
    };
    await (id === 'primary' ? this.pinAttempts.replaceCredentials(deleteAll) : deleteAll());
  }
}

function idsAfter(beginning: string, keys: readonly string[]): ReadonlySet<string> {
  return new Set(keys.filter((key) => key.startsWith(beginning)).map((key) => key.slice(beginning.length)));
}

function rethrowUnavailable(error: unknown): never {
  if (error instanceof SecretStoreError) {
    throw new SecureStorageUnavailableException(
      `Secure storage could not be read (${error.message || error.code})`,
      { cause: error },
    );
  }
  throw error;
}

export const secureStorageToken = token<SecureStorage>('SecureStorage');

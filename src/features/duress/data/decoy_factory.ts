import { AppConstants } from '#/config/app_constants';
import { sameAddress } from '#/core/address/same_address';
import type { CoinType } from '#/core/coins/coin_type';
import { EngineBusyException, WalletException } from '#/core/error/exceptions';
import type { ProfileId } from '#/core/profile/profile_id';
import type { SecretGenerator } from '#/core/security/secret_generator';
import type { SecureStorage } from '#/core/storage/secure_storage';
import { AppLogger } from '#/core/utils/logger';
import { answerWithin } from '#/core/wallet/engine/answer_within';
import type { LifecycleWallet, LifecycleWalletFactory, WalletLocation } from '#/core/wallet/lifecycle_wallet';
import { readKeyMaterial } from '#/core/wallet/read_key_material';
import type { WalletKeyMaterial } from '#/core/wallet/wallet_key_material';
import { defaultWalletFilePath } from '#/core/wallet_files/default_wallet_file_path';
import { walletsWithFile } from '#/core/wallet_files/wallet_traces';
import { engineLimitMs } from '#/features/wallets/data/engine_limit_ms';
import { prepareWalletLocation } from '#/features/wallets/data/prepare_wallet_location';
import type { EngineLease } from '#/features/wallets/domain/engine_lease';
import { WalletMessages } from '#/l10n/wallet_messages';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { FileSystem } from '#/platform/files/file_system';
import { delay } from '#/toolkit/timers';
import type { DecoyRestoreSpec, RestoredDecoy } from '../domain/decoy_restore_spec';
import type { CreatedDecoy, DecoySpec } from '../domain/decoy_spec';
import { logDuressFailure } from '../domain/log_duress_failure';
import { tryDuressStep } from './try_duress_step';

const retryPauseMs = 2_000;
const attempts = 3;

interface DecoyFactoryParts {
  readonly lease: EngineLease;
  /** Its wallets never get a node. */
  readonly walletFactory: LifecycleWalletFactory;
  readonly files: FileSystem;
  readonly storage: SecureStorage;
  readonly secrets: SecretGenerator;
  /** Resolves when the Zano engine, of which there is one, could take the next wallet. */
  readonly engineIdle: () => Promise<void>;
  readonly clock: Pick<DeviceClock, 'now'>;
}

/**
 * Makes the wallets of decoy profiles while no wallet is open, and opens one to read its phrase. What a failed call has
 * made stays for `DecoyChanges` to erase, so all of it has to be noted there before.
 */
export class DecoyFactory {
  readonly #parts: DecoyFactoryParts;
  #lastIdNumber = 0;

  constructor(parts: DecoyFactoryParts) {
    this.#parts = parts;
  }

  /** Whether the engines can't be borrowed now. */
  get engineInUse(): boolean {
    return !this.#parts.lease.canReleaseEngine;
  }

  /** Gives ids that no wallet of any profile has, nor anything that was left of one. */
  async idSource(): Promise<(coin: CoinType) => string> {
    const { clock, files, storage } = this.#parts;
    const { withFilePath, withPassword } = await storage.storedWallets();
    const taken = new Set([...withFilePath, ...withPassword, ...(await walletsWithFile(files))]);
    return (coin) => {
      let number = Math.max(clock.now(), this.#lastIdNumber + 1);
      while (taken.has(AppConstants.walletIdFor(coin, number))) {
        number += 1;
      }
      this.#lastIdNumber = number;
      return AppConstants.walletIdFor(coin, number);
    };
  }

  /** `onProgress` gets the number of wallets made so far. */
  create(
    profileId: ProfileId,
    specs: readonly DecoySpec[],
    onProgress: (created: number) => void = () => {},
  ): Promise<readonly CreatedDecoy[]> {
    return this.#parts.lease.withEngineReleased(async () => {
      const created: CreatedDecoy[] = [];
      for (const spec of specs) {
        const address = await this.#make(profileId, spec, async (wallet) => {
          await this.#whenFree(() => wallet.generate());
          return addressOrNull(wallet);
        });
        created.push({ spec, address });
        onProgress(created.length);
      }
      return created;
    });
  }

  /** Leaves out those that fail or turn out to be another wallet than the backup says. */
  restore(
    profileId: ProfileId,
    wallets: ReadonlyArray<Pick<RestoredDecoy, 'walletId' | 'spec'>>,
  ): Promise<readonly RestoredDecoy[]> {
    return this.#parts.lease.withEngineReleased(async () => {
      const restored: RestoredDecoy[] = [];
      for (const { walletId, spec } of wallets) {
        try {
          const address = await this.#make(profileId, { walletId, coin: spec.coin }, (wallet) =>
            this.#restoreInto(wallet, spec),
          );
          restored.push({ walletId, spec, address });
        } catch (error) {
          logNotRestored(spec.coin, error);
        }
      }
      return restored;
    });
  }

  async keyMaterial(walletId: string): Promise<WalletKeyMaterial> {
    const { files, lease, storage } = this.#parts;
    const [coin, password] = await Promise.all([
      storage.readWalletCoin(walletId),
      storage.readWalletPassword(walletId),
    ]);
    if (!coin || password === null) {
      throw new WalletException(WalletMessages.notOpened);
    }
    const location = { coin, path: defaultWalletFilePath(files, walletId), password };
    return lease.withEngineReleased(() =>
      this.#use(location, async (wallet) => {
        await this.#whenFree(() => wallet.open());
        return readKeyMaterial(wallet, 'Duress');
      }),
    );
  }

  async #restoreInto(wallet: LifecycleWallet, spec: DecoyRestoreSpec): Promise<string> {
    const { coin, derivation, expectedAddress, passphrase, restoreHeight, seed } = spec;
    await this.#whenFree(() => wallet.restore({ seed, passphrase, restoreHeight, derivation }));
    const address = await wallet.getAddress();
    if (!sameAddress(coin, address, expectedAddress)) {
      throw new OtherWalletError();
    }
    return address;
  }

  /** The wallet counts once its password is stored. `begin` gives what the caller wants to know of it. */
  async #make<T>(
    profileId: ProfileId,
    wallet: Pick<DecoySpec, 'coin' | 'walletId'>,
    begin: (wallet: LifecycleWallet) => Promise<T>,
  ): Promise<T> {
    const { files, secrets, storage } = this.#parts;
    const places = { files, secrets, storage, profileId: () => profileId };
    const location = await prepareWalletLocation(places, wallet);
    const answer = await this.#use(location, async (newWallet) => {
      const answer = await begin(newWallet);
      await newWallet.store();
      return answer;
    });
    // Not in there, which goes on when it was given up: the password would come back after all else was erased.
    await storage.saveWalletPassword(wallet.walletId, location.password);
    return answer;
  }

  async #use<T>(location: WalletLocation, use: (wallet: LifecycleWallet) => Promise<T>): Promise<T> {
    const { engineIdle, walletFactory } = this.#parts;
    const wallet = await walletFactory(location);
    try {
      return await answerWithin(use(wallet), engineLimitMs);
    } finally {
      await tryDuressStep('wallet close failed', () => wallet.close());
      await engineIdle();
    }
  }

  /** Tries again while the wallet before still holds the engine. */
  async #whenFree<T>(call: () => Promise<T>): Promise<T> {
    for (let attempt = 1; ; attempt += 1) {
      try {
        return await call();
      } catch (error) {
        if (!(error instanceof EngineBusyException) || attempt === attempts) {
          throw error;
        }
      }
      await this.#parts.engineIdle();
      await delay(retryPauseMs);
    }
  }
}

/** The phrase belongs to another wallet than the backup says. */
class OtherWalletError extends Error {}

function logNotRestored({ name }: CoinType, error: unknown): void {
  if (error instanceof OtherWalletError) {
    AppLogger.w(
      `Duress: a ${name} wallet restored to another address than its backup names; it was not kept.`,
    );
  } else {
    logDuressFailure('a wallet was not restored', error);
  }
}

/** Some chains know it only once the wallet was opened with a node. */
async function addressOrNull(wallet: LifecycleWallet): Promise<string | null> {
  try {
    return (await wallet.getAddress()) || null;
  } catch (error) {
    logDuressFailure('the address of a new wallet is not known yet', error);
    return null;
  }
}

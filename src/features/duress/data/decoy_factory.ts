/*
 * Creates decoy wallets, restores them from backup specs and reads the key material of one, and
 * borrows the engines through the lease for each of these. Callers take ids from `idSource` first,
 * so that they can be noted before `create` makes a wallet under them. Wallets are made one after
 * another. In `create` one failure ends the batch, while `restore` logs it and goes on with the
 * next wallet.
 */
import type { CoinType } from '#/core/coins/coin_type';
import { WalletException } from '#/core/error/exceptions';
import type { EngineLease } from '#/core/lifecycle/lend/engine_lease';
import { NewWalletIds } from '#/core/lifecycle/unseen/new_wallet_ids';
import { OtherWalletException } from '#/core/lifecycle/unseen/other_wallet_exception';
import type { UnseenWallets } from '#/core/lifecycle/unseen/unseen_wallets';
import type { ProfileId } from '#/core/profile/profile_id';
import type { SecureStorage } from '#/core/storage/secure_storage';
import { AppLogger } from '#/core/utils/logger';
import { readKeyMaterial } from '#/core/wallet/read_key_material';
import type { WalletKeyMaterial } from '#/core/wallet/wallet_key_material';
import { defaultWalletFilePath } from '#/core/wallet_files/default_wallet_file_path';
import { WalletMessages } from '#/l10n/wallet_messages';
import type { DeviceClock } from '#/platform/clock/device_clock';
import type { FileSystem } from '#/platform/files/file_system';
import type { RestoredDecoy } from '../domain/decoy_restore_spec';
import type { CreatedDecoy, DecoySpec } from '../domain/decoy_spec';
import { logDuressFailure } from '../domain/log_duress_failure';

interface DecoyFactoryParts {
  readonly lease: EngineLease;
  readonly wallets: UnseenWallets;
  readonly files: FileSystem;
  readonly storage: SecureStorage;
  readonly clock: Pick<DeviceClock, 'now'>;
}

/**
 * Makes the wallets of decoy profiles while no wallet is open, and opens one to read its phrase. What a failed call has
 * made stays for `DecoyChanges` to erase, so all of it has to be noted there before.
 */
export class DecoyFactory {
  readonly #parts: DecoyFactoryParts;
  readonly #ids: NewWalletIds;

  constructor(parts: DecoyFactoryParts) {
    this.#parts = parts;
    this.#ids = new NewWalletIds(parts);
  }

  /** Whether the engines can't be borrowed now. */
  get engineInUse(): boolean {
    return !this.#parts.lease.canReleaseEngine;
  }

  /** See `NewWalletIds`. */
  idSource(): Promise<(coin: CoinType) => string> {
    return this.#ids.source();
  }

  /** `onProgress` gets the number of wallets made so far. */
  create(
    profileId: ProfileId,
    specs: readonly DecoySpec[],
    onProgress: (created: number) => void = () => {},
  ): Promise<readonly CreatedDecoy[]> {
    const { lease, wallets } = this.#parts;
    // A throw from one wallet rejects the whole call, and the caller gets no addresses of those
    // made before it. On success the result has the order of `specs`.
    return lease.withEngineReleased(async () => {
      const created: CreatedDecoy[] = [];
      for (const spec of specs) {
        created.push({ spec, addresses: await wallets.create({ ...spec, profileId }) });
        // Called after the push, so the count includes the wallet just made: three specs report 1,
        // 2 and 3.
        onProgress(created.length);
      }
      return created;
    });
  }

  /** Leaves out those that fail or turn out to be another wallet than the backup says. */
  restore(
    profileId: ProfileId,
    decoys: ReadonlyArray<Pick<RestoredDecoy, 'walletId' | 'spec'>>,
  ): Promise<readonly RestoredDecoy[]> {
    const { lease, wallets } = this.#parts;
    return lease.withEngineReleased(async () => {
      const restored: RestoredDecoy[] = [];
      for (const { walletId, spec } of decoys) {
        // The `try` is inside the loop, so one bad wallet doesn't cost the others. The result can
        // be shorter than `decoys`, so match by `walletId` and not by position.
        try {
          const address = await wallets.restore({ ...spec, walletId, profileId });
          restored.push({ walletId, spec, address });
        } catch (error) {
          logNotRestored(spec.coin, error);
        }
      }
      return restored;
    });
  }

  async keyMaterial(walletId: string): Promise<WalletKeyMaterial> {
    const { files, lease, storage, wallets } = this.#parts;
    // Both reads come before the engines are borrowed, so an id without a stored coin or password
    // fails without touching the lease.
    const [coin, password] = await Promise.all([
      storage.readWalletCoin(walletId),
      storage.readWalletPassword(walletId),
    ]);
    // Only `null` counts as a missing password; an empty one passes on to the engine.
    if (!coin || password === null) {
      throw new WalletException(WalletMessages.notOpened);
    }
    const location = { coin, path: defaultWalletFilePath(files, walletId), password };
    // The key material is read inside the callback, while the wallet is at hand and the engines
    // are still borrowed.
    return lease.withEngineReleased(() =>
      wallets.lookInto(location, (wallet) => readKeyMaterial(wallet, 'Duress')),
    );
  }
}

/**
 * Names only the coin when the address differs, so neither address gets into the log.
 */
function logNotRestored({ name }: CoinType, error: unknown): void {
  if (error instanceof OtherWalletException) {
    AppLogger.w(
      `Duress: a ${name} wallet restored to another address than its backup names; it was not kept.`,
    );
  } else {
    logDuressFailure('a wallet was not restored', error);
  }
}

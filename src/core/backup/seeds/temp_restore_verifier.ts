import type { DeviceClock } from '#/platform/clock/device_clock';
import type { FileSystem } from '#/platform/files/file_system';
import { token } from '#/toolkit/locator';
import { addressRules } from '../../address/address_rules';
import { sameAddress } from '../../address/same_address';
import { CoinType } from '../../coins/coin_type';
import type { UnseenWallets } from '../../lifecycle/unseen/unseen_wallets';
import type { SecretGenerator } from '../../security/secret_generator';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { CoinBackupAdapter } from '../format/coins/coin_backup_adapter';
import type { SeedRecord } from '../format/seeds/seed_record';

const namesBeginWith = 'verify_';

interface TempRestoreVerifierParts {
  readonly wallets: Pick<UnseenWallets, 'firstAddress'>;
  readonly files: FileSystem;
  readonly secrets: SecretGenerator;
  readonly clock: Pick<DeviceClock, 'now'>;
}

/**
 * Proves that a phrase which an engine gave restores its wallet: makes a throw-away one of it. Works inside
 * `EngineLease.withEngineReleased` only.
 */
export class TempRestoreVerifier {
  readonly #parts: TempRestoreVerifierParts;
  #made = 0;

  constructor(parts: TempRestoreVerifierParts) {
    this.#parts = parts;
  }

  async verify(record: SeedRecord): Promise<boolean> {
    const rules = await addressRules[record.coin]();
    return sameAddress(rules, await this.#deriveOnEngine(record), record.expectedAddress);
  }

  /** Deletes the throw-away wallets, and gives how many files that were. Not while one is being made. */
  async sweep(): Promise<number> {
    const { files } = this.#parts;
    let deleted = 0;
    for (const { name } of await files.list(this.#folder)) {
      if (name.startsWith(namesBeginWith)) {
        try {
          await files.deleteTree(`${this.#folder}/${name}`);
          deleted += 1;
        } catch (error) {
          AppLogger.w(`Verifier: could not remove temp entry (${errorType(error)})`);
        }
      }
    }
    return deleted;
  }

  async #deriveOnEngine({ coin: coinName, secret }: SeedRecord): Promise<string> {
    const { clock, secrets, wallets } = this.#parts;
    const coin = CoinType[coinName];
    const name = `${namesBeginWith}${clock.now() * 1000}_${this.#made}`;
    this.#made += 1;
    const location = { coin, path: `${this.#folder}/${name}`, password: secrets.walletPassword() };
    const restoreHeight = CoinBackupAdapter.forCoin(coinName).verifyRestoreHeight;
    try {
      return await wallets.firstAddress(location, { ...secret, restoreHeight });
    } finally {
      // With those that a crash has left: who has no cloud gets no other sweep.
      await this.sweep();
    }
  }

  get #folder(): string {
    return this.#parts.files.folders.applicationSupport;
  }
}

export const tempRestoreVerifierToken = token<TempRestoreVerifier>('TempRestoreVerifier');

import type { FileSystem } from '#/platform/files/file_system';
import { token } from '#/toolkit/locator';
import { Turns } from '#/toolkit/turns';
import type { ActiveProfile } from '../../profile/active_profile';
import type { WalletRecord } from '../../registry/wallet_record';
import { untilLockOrChange } from '../../session/until_lock_or_change';
import type { WalletSessionManager } from '../../session/wallet_session_manager';
import type { SecureStorage } from '../../storage/secure_storage';
import type { WalletLocation } from '../../wallet/lifecycle_wallet';
import { defaultWalletFilePath } from '../../wallet_files/default_wallet_file_path';
import { EngineSeedReader, type EngineSeedReaderParts } from './engine_seed_reader';
import { isKeystoreCoin } from './engine_wallet_secret_reader';
import { noCredentials, type SeedCaptureResult } from './seed_capture_result';

interface WalletSeedReaderParts extends Omit<EngineSeedReaderParts, 'locationOf'> {
  readonly files: Pick<FileSystem, 'folders'>;
  readonly storage: Pick<SecureStorage, 'readWalletPassword'>;
  readonly session: WalletSessionManager;
  readonly profile: Pick<ActiveProfile, 'changing' | 'id'>;
}

/** Gets the number of wallets that are done, and that of all. */
export type SeedReadProgress = (done: number, total: number) => void;

/** Reads the phrases of wallets, one call after the other. */
export class WalletSeedReader {
  readonly #parts: WalletSeedReaderParts;
  readonly #engines: EngineSeedReader;
  readonly #turns = new Turns();

  constructor(parts: WalletSeedReaderParts) {
    this.#parts = parts;
    this.#engines = new EngineSeedReader({ ...parts, locationOf: (wallet) => this.#locationOf(wallet) });
  }

  /**
   * Gives a result for each wallet that it came to, by its id. It ends after the wallet in hand once the app locks or the
   * profile changes, because a PIN waits for that. While somebody pays, and before the app is unlocked, it leaves out the
   * wallets whose phrase only an engine has.
   */
  read(
    wallets: readonly WalletRecord[],
    onProgress: SeedReadProgress = () => {},
  ): Promise<ReadonlyMap<string, SeedCaptureResult>> {
    const mayGoOn = untilLockOrChange(this.#parts);
    return this.#turns.take(async () => {
      const results = new Map<string, SeedCaptureResult>();
      const settle = ({ id }: WalletRecord, result: SeedCaptureResult) => {
        results.set(id, result);
        onProgress(results.size, wallets.length);
      };
      for (const wallet of wallets) {
        if (isKeystoreCoin(wallet.coin) && mayGoOn()) {
          settle(wallet, await this.readKeystore(wallet));
        }
      }
      const ofEngines = wallets.filter(({ coin }) => !isKeystoreCoin(coin));
      if (mayGoOn()) {
        await this.#engines.read(ofEngines, { mayGoOn, settle });
      }
      return results;
    });
  }

  /** For chains with key files. It waits for no other call. */
  async readKeystore(wallet: WalletRecord): Promise<SeedCaptureResult> {
    const location = await this.#locationOf(wallet);
    return location ? this.#parts.secretReader.readKeystore(wallet, location) : noCredentials;
  }

  async #locationOf({ coin, id }: WalletRecord): Promise<WalletLocation | null> {
    const { files, storage } = this.#parts;
    const password = await storage.readWalletPassword(id);
    return password === null ? null : { coin, path: defaultWalletFilePath(files, id), password };
  }
}

export const walletSeedReaderToken = token<WalletSeedReader>('WalletSeedReader');

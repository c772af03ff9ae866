import { Turns } from '#/toolkit/turns';
import type { WalletRecord } from '../../registry/wallet_record';
import { AppLogger } from '../../utils/logger';
import type { ReadyWallet, SeedCaptureHook } from '../../wallet/seed_capture_hook';
import type { AccountKeyset } from '../format/account_keyset';
import { wipeKeysets } from '../format/wipe_keysets';
import type { BackupKeysetStore } from './backup_keyset_store';
import { type CaptureStores, commitCapture } from './capture_commit';
import { dropUnopenableSeeds } from './drop_unopenable_seeds';
import type { EngineWalletSecretReader } from './engine_wallet_secret_reader';
import { readNewWalletSeed } from './read_new_wallet_seed';
import { SeedCaptureFailed, type SeedCaptureResult, SeedSkipped } from './seed_capture_result';
import type { SeedCoverage } from './seed_coverage';
import type { TempRestoreVerifier } from './temp_restore_verifier';
import type { SeedReadProgress, WalletSeedReader } from './wallet_seed_reader';

interface SeedCaptureServiceParts extends CaptureStores {
  readonly keysets: BackupKeysetStore;
  readonly secretReader: EngineWalletSecretReader;
  readonly seedReader: WalletSeedReader;
  readonly verifier: Pick<TempRestoreVerifier, 'sweep'>;
  /** Also true while the profile changes. */
  readonly decoyLoaded: () => boolean;
}

interface CaptureOptions {
  /** Reads phrases again that are sealed already. Default: false. */
  readonly force?: boolean;
  readonly onProgress?: SeedReadProgress;
}

/** Seals the phrases that the backup lacks into the outbox, and keeps account of them. One call after the other. */
export class SeedCaptureService implements Pick<SeedCaptureHook, 'onWalletReady'> {
  /** Called for each phrase that was sealed. */
  onSealed: () => void = () => {};
  readonly #parts: SeedCaptureServiceParts;
  readonly #turns = new Turns();

  constructor(parts: SeedCaptureServiceParts) {
    this.#parts = parts;
  }

  /** Resolves when no capture runs. */
  idle(): Promise<void> {
    return this.#turns.settled();
  }

  /**
   * All wallets that aren't sealed yet, but for those that stay out of the backup. Gives the results of those that it came
   * to: see `WalletSeedReader.read`. Throws while the backup is off.
   */
  captureAll({
    force = false,
    onProgress = () => {},
  }: CaptureOptions = {}): Promise<ReadonlyMap<string, SeedCaptureResult>> {
    const { coverage, decoyLoaded, registry, seedReader } = this.#parts;
    return this.#withKeyset(async (keyset) => {
      if (decoyLoaded()) {
        return new Map();
      }
      const wallets = registry.all;
      // There may be more wallets than could be read: those must not count as deleted.
      if (!registry.isDamaged) {
        await coverage.pruneTo(wallets);
      }
      await this.#dropUnopenable();
      const known = new Map((await coverage.all()).map((wallet) => [wallet.key, wallet]));
      const due = wallets.filter(({ id }) => isDue(known.get(id), force));
      const done = wallets.length - due.length;
      const results = await seedReader.read(due, (read) => onProgress(done + read, wallets.length));
      for (const wallet of due) {
        await this.#commit(wallet, results.get(wallet.id), keyset);
      }
      return results;
    });
  }

  /** Whatever is known of the wallet. */
  captureWallet(walletId: string): Promise<SeedCaptureResult> {
    const { decoyLoaded, registry, seedReader } = this.#parts;
    return this.#withKeyset(async (keyset) => {
      if (decoyLoaded()) {
        return new SeedSkipped({ reason: 'decoy' });
      }
      const wallet = registry.byId(walletId);
      if (!wallet) {
        return new SeedCaptureFailed({ message: 'wallet not found', transient: false });
      }
      const result = (await seedReader.read([wallet])).get(walletId);
      await this.#commit(wallet, result, keyset);
      return result ?? new SeedCaptureFailed({ message: 'not processed', transient: false });
    });
  }

  onWalletReady(ready: ReadyWallet): Promise<void> {
    const { decoyLoaded, keysets, registry } = this.#parts;
    return this.#turns.take(async () => {
      const keyset = decoyLoaded() ? null : await keysets.read();
      if (!keyset) {
        return;
      }
      try {
        const wallet = registry.byId(ready.walletId);
        if (wallet) {
          await this.#commit(wallet, await readNewWalletSeed(this.#parts, wallet, ready), keyset);
        } else {
          AppLogger.w(`CloudBackup: hook for unknown wallet "${ready.walletId}"`);
        }
      } finally {
        keyset.destroy();
      }
    });
  }

  /**
   * Wallets whose sealed phrase is lost become due again. A sync calls it before it asks the coverage what is missing, and
   * after it has taken over the account's keysets, which may open what no other does.
   */
  dropUnopenable(): Promise<void> {
    return this.#turns.take(() => this.#dropUnopenable());
  }

  /** The device leaves the backup, which stays where it is. */
  disenrolLocally(): Promise<void> {
    const { clock, coverage, keysets, outbox } = this.#parts;
    return this.#turns.take(async () => {
      await outbox.clear();
      await coverage.forgetEnrolment(clock.now());
      await keysets.delete();
      AppLogger.i('CloudBackup: this device has left the backup.');
    });
  }

  /** Deletes what an earlier run of the app could not. Gives how much that was. */
  async sweepTemporaries(): Promise<number> {
    const swept = await this.#parts.verifier.sweep();
    if (swept > 0) {
      AppLogger.i(`CloudBackup: swept ${swept} verifier temp files.`);
    }
    return swept;
  }

  #withKeyset<T>(capture: (keyset: AccountKeyset) => Promise<T>): Promise<T> {
    return this.#turns.take(async () => {
      const keyset = await this.#parts.keysets.read();
      if (!keyset) {
        throw new Error('Cloud backup is not enabled');
      }
      try {
        return await capture(keyset);
      } finally {
        keyset.destroy();
      }
    });
  }

  async #dropUnopenable(): Promise<void> {
    const { clock, keysets } = this.#parts;
    const known = await keysets.readAll();
    try {
      if (known.length > 0) {
        await dropUnopenableSeeds(this.#parts, known, clock.now());
      }
    } finally {
      wipeKeysets(known);
    }
  }

  async #commit(wallet: WalletRecord, result: SeedCaptureResult | undefined, keyset: AccountKeyset) {
    if (result && (await commitCapture(this.#parts, wallet, result, keyset))) {
      this.onSealed();
    }
  }
}

function isDue(coverage: SeedCoverage | undefined, force: boolean): boolean {
  const { fingerprint, state } = coverage ?? {};
  const isSealed = (state === 'captured' || state === 'published') && fingerprint !== null;
  return state !== 'skipped' && (force || !isSealed);
}

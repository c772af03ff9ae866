/*
 * Reads phrases out of engines for a list of wallets and reports each outcome through `settle`.
 * Wallets with a known obstacle are settled first, without disturbing the engines. The rest share
 * one release of the engines, in which each is located, opened, read and then proved by a trial
 * restore. Wallets that the run doesn't come to are not settled, so a caller must not expect a
 * result for each.
 */
import { EngineBusyException } from '../../error/exceptions';
import type { EngineLease } from '../../lifecycle/lend/engine_lease';
import type { UnseenWallets } from '../../lifecycle/unseen/unseen_wallets';
import type { OpenPayments } from '../../payments/open_payments';
import type { WalletRecord } from '../../registry/wallet_record';
import type { WalletSessionManager } from '../../session/wallet_session_manager';
import { AppLogger } from '../../utils/logger';
import type { WalletLocation } from '../../wallet/lifecycle_wallet';
import { captureFailure, describeCaptureError, stillRecovering } from './capture_errors';
import type { EngineWalletSecretReader } from './engine_wallet_secret_reader';
import {
  noCredentials,
  SeedCaptured,
  SeedCaptureFailed,
  type SeedCaptureResult,
} from './seed_capture_result';
import type { TempRestoreVerifier } from './temp_restore_verifier';

export interface EngineSeedReaderParts {
  readonly lease: EngineLease;
  readonly wallets: Pick<UnseenWallets, 'lookInto'>;
  readonly secretReader: EngineWalletSecretReader;
  readonly verifier: Pick<TempRestoreVerifier, 'verify'>;
  readonly session: Pick<WalletSessionManager, 'unlockedWith' | 'wallet'>;
  readonly payments: Pick<OpenPayments, 'areUnderWay'>;
  /** Null: the wallet's password is lost. */
  readonly locationOf: (wallet: WalletRecord) => Promise<WalletLocation | null>;
}

interface Reading {
  /** False once somebody waits for the engines. */
  readonly mayGoOn: () => boolean;
  /** Called once for each wallet that it came to. */
  readonly settle: (wallet: WalletRecord, result: SeedCaptureResult) => void;
}

/** Reads the phrases that engines keep, and proves each by restoring it. The open wallet is closed for that time. */
export class EngineSeedReader {
  readonly #parts: EngineSeedReaderParts;

  constructor(parts: EngineSeedReaderParts) {
    this.#parts = parts;
  }

  async read(wallets: readonly WalletRecord[], { mayGoOn, settle }: Reading): Promise<void> {
    const { lease } = this.#parts;
    // The wallets that have no result yet.
    const left = new Set(wallets);
    const end = (wallet: WalletRecord, result: SeedCaptureResult) => {
      // Removed before `settle` is called: if that throws during the run, the catch below doesn't
      // settle the same wallet twice.
      left.delete(wallet);
      settle(wallet, result);
    };
    for (const wallet of wallets) {
      // While the engines can't be released, every wallet ends as still recovering, whatever its
      // own state.
      const obstacle = lease.canReleaseEngine ? obstacleOf(wallet) : stillRecovering;
      if (obstacle) {
        end(wallet, obstacle);
      }
    }
    // Leaves the remaining wallets without a result, so nothing is recorded against them.
    if (left.size === 0 || this.#isWalletNeeded) {
      return;
    }
    try {
      await lease.withEngineReleased(async () => {
        // `end` deletes from this set during the loop, which a Set allows: entries not yet visited
        // still get their turn.
        for (const wallet of left) {
          // Asked before each wallet, never in the middle of one. If it turns false after the
          // first of three, the other two stay unsettled.
          if (mayGoOn()) {
            end(wallet, await this.#readOne(wallet));
          }
        }
      });
    } catch (error) {
      const isBusy = error instanceof EngineBusyException;
      if (!isBusy) {
        AppLogger.e(`SeedReader: engine read run failed (${describeCaptureError(error)})`);
      }
      // Errors of opening and proving are results already, so this is for the lease, `locationOf`
      // or `settle`. If it fails at the second of three wallets, the first keeps its result and
      // the other two share this failure.
      const failure = isBusy ? stillRecovering : captureFailure(error);
      for (const wallet of left) {
        end(wallet, failure);
      }
    }
  }

  /** Somebody pays from the open wallet, or is about to enter the PIN, which waits for the engines. */
  get #isWalletNeeded(): boolean {
    const { payments, session } = this.#parts;
    // A locked app whose wallet is still open doesn't count as needing it.
    return payments.areUnderWay || (session.wallet === null && session.unlockedWith === 'nothing');
  }

  async #readOne(wallet: WalletRecord): Promise<SeedCaptureResult> {
    const { locationOf, secretReader, wallets } = this.#parts;
    const location = await locationOf(wallet);
    if (!location) {
      return noCredentials;
    }
    let result: SeedCaptureResult;
    try {
      // `readOpenWallet` turns errors of reading into results, so what is caught here comes from
      // opening the wallet or from a chain that has key files.
      result = await wallets.lookInto(location, (live) => secretReader.readOpenWallet(wallet, live));
    } catch (error) {
      AppLogger.w(`SeedReader: could not open "${wallet.id}" (${describeCaptureError(error)})`);
      return captureFailure(error, 'could not open the wallet: ');
    }
    // Proving waits until `lookInto` has ended, so the trial restore doesn't run inside it.
    return result instanceof SeedCaptured ? this.#prove(wallet, result) : result;
  }

  /**
   * The phrase is passed on only when the restore gives the expected address. An error on the way
   * says nothing about the phrase, so it may be transient; a plain mismatch is final, and the
   * phrase is dropped.
   */
  async #prove({ coin, id }: WalletRecord, captured: SeedCaptured): Promise<SeedCaptureResult> {
    try {
      if (await this.#parts.verifier.verify(captured.record)) {
        return captured.copyWith({ verified: true });
      }
    } catch (error) {
      AppLogger.w(`SeedReader: verification of "${id}" failed (${describeCaptureError(error)})`);
      return captureFailure(error, 'verification failed: ');
    }
    AppLogger.e(`SeedReader: "${id}" (${coin.name}) phrase did not restore to its own address.`);
    return new SeedCaptureFailed({
      message: 'The recovery phrase read from the wallet does not restore its address',
      transient: false,
    });
  }
}

/** Why the wallet can't be opened now, whoever wants to. */
function obstacleOf({ needsRecovery, unknownCoin }: WalletRecord): SeedCaptureFailed | null {
  // Checked first because it is lasting: a wallet with both obstacles would otherwise be reported
  // as one that may go well later.
  if (unknownCoin !== null) {
    return new SeedCaptureFailed({ message: 'a later version made the wallet', transient: false });
  }
  return needsRecovery ? stillRecovering : null;
}

import { delay } from '#/toolkit/timers';
import { AppException, NetworkException } from '../../error/exceptions';
import { isDiskFull } from '../../error/is_disk_full';
import { SendBlockedException } from '../../error/send_blocked';
import { AppLogger } from '../../utils/logger';
import { answerWithin, EngineTimeoutException } from '../engine/answer_within';
import { askDatabase, complaintOf } from './ask_engine';
import {
  SaplingParamsFetcher,
  type SaplingParamsSource,
  SaplingParamsUnavailable,
} from './sapling_params_fetcher';
import type { ZcashEngines } from './zcash_engines';

const attempts = 3;
/** For all attempts of the engine together. After it the mirrors have their turn. */
const engineLimitMs = 10 * 60_000;

/** The files by which the Sapling pool is proven. All wallets share them. */
export class SaplingParams {
  readonly #engines: ZcashEngines;
  readonly #source: SaplingParamsSource;
  #arePresent = false;
  #downloading: Promise<void> | null = null;

  constructor(engines: ZcashEngines, source: SaplingParamsSource) {
    this.#engines = engines;
    this.#source = source;
  }

  /** What the last check or download found, for those who can't wait. */
  get arePresent(): boolean {
    return this.#arePresent;
  }

  async check(): Promise<boolean> {
    const api = await this.#engines.any();
    this.#arePresent = await askDatabase('Sapling files', api.call('hasSaplingParams'));
    return this.#arePresent;
  }

  /** Whoever asks while it runs joins in. Throws a `NetworkException`, or a `SendBlockedException` for a full disk. */
  download(): Promise<void> {
    this.#downloading ??= this.#download().finally(() => {
      this.#downloading = null;
    });
    return this.#downloading;
  }

  async #download(): Promise<void> {
    const complaint = await this.#downloadByEngine();
    if (complaint === null) {
      this.#arePresent = true;
      return;
    }
    try {
      await new SaplingParamsFetcher(this.#source, `${this.#engines.dataFolder}/.zcash-params`).fetch();
      if (!(await this.check())) {
        throw new SaplingParamsUnavailable('files written but the core does not see them');
      }
    } catch (error) {
      const message = `Sapling parameters download failed: ${complaint}\n\nMirrors: ${complaintOf(error)}`;
      throw isDiskFull(message)
        ? new SendBlockedException(message, 'unrecorded')
        : new NetworkException(message);
    }
  }

  /** The engine has a source of its own. Gives its last complaint, or null when the files are there. */
  async #downloadByEngine(): Promise<string | null> {
    const begun = performance.now();
    for (let attempt = 1; ; attempt++) {
      const api = await this.#engines.any();
      const left = Math.max(0, engineLimitMs - (performance.now() - begun));
      try {
        await answerWithin(api.call('downloadSaplingParams'), left);
        return null;
      } catch (error) {
        if (error instanceof AppException) {
          throw error;
        }
        const complaint = complaintOf(error);
        AppLogger.w(
          `Zcash: Sapling parameters download failed (attempt ${attempt}/${attempts}): ${complaint}`,
        );
        const isHopeless = error instanceof EngineTimeoutException || isSaplingHostUnreachable(complaint);
        if (attempt === attempts || isHopeless) {
          return complaint;
        }
        await delay(2_000 * attempt);
      }
    }
  }
}

/** A further attempt would fail the same way. */
function isSaplingHostUnreachable(complaint: string): boolean {
  return /certificate|dns error|failed to lookup|name or service not known|nodename nor servname/i.test(
    complaint,
  );
}

/*
 * Keeps track of which folder the engine was initialised for, and resets the engine when an
 * earlier wallet left it dirty. `ensureInitialized` runs init and, if the engine says it already
 * exists, resets it and runs init once more. `clean` resets on demand, while `scheduleClean` does
 * so after a delay and through the queue. Whether the engine is free or dirty is read from the
 * shared `EngineUse`, and a reset also clears the remembered folder, so an init has to follow
 * before the next wallet.
 */
import type { FileSystem } from '#/platform/files/file_system';
import { startTimer, withTimeLimit } from '#/toolkit/timers';
import { AppException, EngineBusyException, WalletException } from '../../error/exceptions';
import { errorType } from '../../utils/error_type';
import type { JsonObject } from '../../utils/json_object';
import { AppLogger } from '../../utils/logger';
import type { EngineLifecycleCalls } from './engine_lifecycle_calls';
import { engineLimits } from './engine_limits';
import type { EngineQueue } from './engine_queue';
import type { EngineUse } from './engine_use';
import { decodeInvokeResponse } from './invoke_protocol';
import { summariseResponse } from './summarise_response';

interface EngineParts {
  readonly calls: EngineLifecycleCalls;
  readonly files: FileSystem;
  readonly queue: EngineQueue;
  readonly use: EngineUse;
}

/** Makes the engine ready for the next wallet, and cleans up after one that didn't end well. */
export class EngineUpkeep {
  readonly #parts: EngineParts;
  /** The folder that the engine works in. Null: it has to be initialised. */
  #initializedRoot: string | null = null;

  constructor(parts: EngineParts) {
    this.#parts = parts;
  }

  /** The engine's process is gone. */
  forgetRoot(): void {
    this.#initializedRoot = null;
  }

  async ensureInitialized(walletPath: string): Promise<void> {
    // For "/data/zano/w1" this gives "/data/zano", so wallets in one folder share a single init.
    const folder = walletPath.slice(0, walletPath.lastIndexOf('/'));
    if (folder === this.#initializedRoot) {
      return;
    }
    await this.#parts.files.makeFolder(folder);
    let reply = await this.#init(folder, 'init');
    if (decodeOrNull(reply)?.return_code === 'ALREADY_EXISTS') {
      // A reset drops whatever wallet the engine holds, so it is refused while one is open,
      // opening or closing.
      if (!this.#parts.use.isFree) {
        AppLogger.w('Zano engine is already initialised and still in use; not resetting it.');
        throw new EngineBusyException('The wallet engine is still releasing the previous wallet');
      }
      AppLogger.w('Zano engine was already initialised; resetting it.');
      await this.reset();
      reply = await this.#init(folder, 're-init');
    }
    // What the engine didn't confirm is asked for again before the next wallet.
    this.#initializedRoot = decodeOrNull(reply) ? folder : null;
  }

  /** Resets the engine when something before didn't end cleanly. */
  async clean(): Promise<void> {
    const { use } = this.#parts;
    if (!use.isDirty) {
      return;
    }
    AppLogger.w('Zano engine is dirty; resetting it before the next wallet.');
    // The close may land during this wait and clear the dirty flag itself; hence the second check,
    // which saves a needless reset.
    await use.abandonedCloseEnded();
    if (use.isDirty) {
      await this.reset();
    }
  }

  /** Does so soon, unless the next wallet comes first. */
  scheduleClean(): void {
    startTimer(engineLimits.dirtySettle, () => {
      // Whether the engine is free and dirty is decided when the turn comes, not when the clean
      // was scheduled, as a wallet may have been opened in between.
      this.#parts.queue
        .run(() => this.#cleanWhenFree())
        .catch((error) =>
          AppLogger.w(
            `Zano proactive engine reset failed (${errorType(error)}); the next open resets instead`,
          ),
        );
    });
  }

  async reset(): Promise<void> {
    const { calls, use } = this.#parts;
    // Cleared before the call, so that even a reset that fails or times out leads to a new init.
    this.#initializedRoot = null;
    const reply = await withTimeLimit(calls.reset(), engineLimits.control, () => {
      AppLogger.w('Zano engine reset timed out; going on without its answer.');
      return '';
    });
    AppLogger.i(`Zano engine reset result: ${summariseResponse(reply)}`);
    use.isDirty = false;
  }

  async #cleanWhenFree(): Promise<void> {
    const { use } = this.#parts;
    if (use.isFree) {
      await this.clean();
    } else if (use.isDirty) {
      AppLogger.w('Zano engine is dirty but in use; it is reset before the next open.');
    }
  }

  async #init(folder: string, label: 'init' | 're-init'): Promise<string> {
    const reply = await withTimeLimit(this.#parts.calls.init(folder), engineLimits.control, () => {
      // Unlike a reset, an init without an answer stops the caller: no wallet can be opened on it.
      throw new WalletException(`The wallet engine is not responding (${label} timed out)`);
    });
    AppLogger.i(`Zano engine ${label} result: ${summariseResponse(reply)}`);
    return reply;
  }
}

/**
 * Null stands for an answer that is empty, malformed or an error; other exceptions are passed on.
 */
function decodeOrNull(reply: string): JsonObject | null {
  try {
    return decodeInvokeResponse(reply, 'init');
  } catch (error) {
    if (error instanceof AppException) {
      return null; // The reply is in the log already.
    }
    throw error;
  }
}

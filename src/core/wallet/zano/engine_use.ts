import { startTimer, withTimeLimit } from '#/toolkit/timers';
import { EngineBusyException } from '../../error/exceptions';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { engineLimits } from './engine_limits';

interface AbandonedClose {
  readonly ended: PromiseWithResolvers<void>;
  /** The app was in the background: the engine may be reset under it. */
  readonly isResettable: boolean;
}

/** What the one engine is busy with, calls included that nobody waits for any more. */
export class EngineUse {
  /** What didn't end cleanly. */
  #remains: object | null = null;
  readonly #handles = new Map<object, number>();
  #abandonedClose: AbandonedClose | null = null;
  #abandonedOpen: Promise<void> | null = null;
  #reset: PromiseWithResolvers<void> | null = null;

  /** Something didn't end cleanly: the engine is reset before it takes another wallet. */
  get isDirty(): boolean {
    return this.#remains !== null;
  }

  set isDirty(isDirty: boolean) {
    this.#remains = isDirty ? {} : null;
  }

  get hasWallet(): boolean {
    return this.#handles.size > 0;
  }

  get isFree(): boolean {
    return this.#obstacle === null;
  }

  get #isCloseAwaited(): boolean {
    return this.#abandonedClose?.isResettable === false;
  }

  get #obstacle(): string | null {
    if (this.hasWallet) {
      return 'a wallet is still open on it';
    }
    if (this.#isCloseAwaited) {
      return 'the previous wallet is still closing';
    }
    if (this.#abandonedOpen) {
      return 'a previous open is still running';
    }
    return this.#reset ? 'a previous scan interrupt is still running' : null;
  }

  /** `action` is what the caller is about to do: "open a wallet". */
  requireFree(action: string): void {
    const obstacle = this.#obstacle;
    if (obstacle !== null) {
      AppLogger.w(
        `Zano engine is busy (${obstacle}); refusing to ${action} — the engine does not answer a second wallet call while busy. The caller retries.`,
      );
      throw new EngineBusyException('The wallet engine is still busy with the previous wallet');
    }
  }

  handleOf(owner: object): number | null {
    return this.#handles.get(owner) ?? null;
  }

  setHandle(owner: object, handle: number): void {
    this.#handles.set(owner, handle);
  }

  dropHandle(owner: object): void {
    this.#handles.delete(owner);
  }

  /** Whether a reset would hit nothing but this owner's wallet. */
  canResetUnder(owner: object): boolean {
    const isAlone = this.#handles.has(owner) && this.#handles.size === 1;
    return isAlone && !this.#abandonedClose && !this.#abandonedOpen && !this.#reset;
  }

  /** The engine's process is gone, and its wallets with it. */
  forgetWallets(): void {
    this.#handles.clear();
    this.isDirty = false;
  }

  /** The engine is dirty until the close lands, unless something else makes it dirty meanwhile. */
  async trackAbandonedClose(call: Promise<unknown>, isResettable: boolean): Promise<void> {
    const close = { ended: Promise.withResolvers<void>(), isResettable };
    this.#abandonedClose = close;
    this.#remains = close;
    const hasLanded = await call.then(
      () => true,
      () => false,
    );
    if (this.#abandonedClose === close) {
      this.#abandonedClose = null;
      if (hasLanded && this.#remains === close) {
        this.#remains = null;
        AppLogger.i('Zano abandoned close has landed; the engine is clean again.');
      }
    }
    close.ended.resolve();
  }

  /** `landing` ends, without an error, when the engine no longer holds what was opened. */
  async trackAbandonedOpen(landing: Promise<void>): Promise<void> {
    this.#abandonedOpen = landing;
    await landing;
    if (this.#abandonedOpen === landing) {
      this.#abandonedOpen = null;
    }
  }

  /** Gives the answer of a reset that stops a wallet's scan. */
  async trackReset(call: Promise<string>): Promise<string> {
    const reset = Promise.withResolvers<void>();
    this.#reset = reset;
    const stopCheckpoint = startTimer(engineLimits.interrupt, () =>
      AppLogger.i('Zano scan interrupt is still running.'),
    );
    try {
      const reply = await call;
      this.isDirty = false;
      AppLogger.i('Zano scan interrupt has landed.');
      return reply;
    } catch (error) {
      this.isDirty = true;
      AppLogger.w(`Zano scan interrupt failed (${errorType(error)}); engine marked dirty.`);
      throw error;
    } finally {
      stopCheckpoint();
      this.#reset = null;
      reset.resolve();
    }
  }

  /** Also for a close that the engine may be reset under. */
  async abandonedCloseEnded(): Promise<void> {
    if (this.#abandonedClose) {
      await withTimeLimit(this.#abandonedClose.ended.promise, engineLimits.abandonedClose, () =>
        AppLogger.w(
          `Zano abandoned close still running after ${engineLimits.abandonedClose / 1000}s; resetting anyway`,
        ),
      );
    }
  }

  async whenIdle(): Promise<void> {
    if (this.#reset) {
      await waitUntilIdle(this.#reset, 'an in-flight scan interrupt');
    }
    if (this.#abandonedClose && this.#isCloseAwaited) {
      await waitUntilIdle(this.#abandonedClose.ended, 'an abandoned close');
    }
  }
}

function waitUntilIdle({ promise }: PromiseWithResolvers<void>, work: string): Promise<void> {
  return withTimeLimit(promise, engineLimits.idle, () =>
    AppLogger.w(`Zano engine idle wait exceeded ${engineLimits.idle / 1000}s on ${work}; continuing.`),
  );
}

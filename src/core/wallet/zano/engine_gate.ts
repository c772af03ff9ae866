import type { Device } from '#/platform/device';
import { withTimeLimit } from '#/toolkit/timers';
import { AppException, EngineBusyException, EngineUnresponsiveException } from '../../error/exceptions';
import { errorType } from '../../utils/error_type';
import { AppLogger } from '../../utils/logger';
import { answerWithin } from '../engine/answer_within';
import { guarded } from '../engine/guarded';
import { EngineLifecycleCalls } from './engine_lifecycle_calls';
import { engineLimits } from './engine_limits';
import { EngineQueue } from './engine_queue';
import { EngineUpkeep } from './engine_upkeep';
import { EngineUse } from './engine_use';
import { summariseResponse } from './summarise_response';
import { parseWalletHandle } from './wallet_replies';

export interface OpenWalletRequest {
  readonly path: string;
  readonly password: string;
}

export type GenerateWalletRequest = OpenWalletRequest;

export interface RestoreWalletRequest extends OpenWalletRequest {
  readonly seed: string;
  /** The passphrase that belongs to the seed; may be empty. */
  readonly passphrase: string;
}

type Entrance = 'open' | 'restore' | 'generate';

const actions: Readonly<Record<Entrance, string>> = {
  open: 'open a wallet',
  restore: 'restore a wallet',
  generate: 'create a wallet',
};

/**
 * Lets one wallet at a time into the engine, which holds no more and answers no second call while it is busy. There is
 * one gate for the whole app; a wallet's `WalletWorker` passes itself as the owner.
 */
export class EngineGate {
  readonly calls: EngineLifecycleCalls;
  readonly #queue = new EngineQueue();
  readonly #use = new EngineUse();
  readonly #upkeep: EngineUpkeep;

  constructor({ engines, files }: Pick<Device, 'engines' | 'files'>) {
    this.calls = new EngineLifecycleCalls(engines, {
      hasWallet: () => this.#use.hasWallet,
      onEnded: () => {
        this.#use.forgetWallets();
        this.#upkeep.forgetRoot();
      },
    });
    this.#upkeep = new EngineUpkeep({ calls: this.calls, files, queue: this.#queue, use: this.#use });
  }

  /** Starts the engine for a wallet that is about to be opened. */
  warmUp(): void {
    this.calls.warmUp();
  }

  /** Waits for what would refuse the next wallet, but not for ever. */
  whenEngineIdle(): Promise<void> {
    return this.#use.whenIdle();
  }

  handleOf(owner: object): number | null {
    return this.#use.handleOf(owner);
  }

  canResetUnder(owner: object): boolean {
    return this.#use.canResetUnder(owner);
  }

  run<T>(label: string, body: () => Promise<T>): Promise<T> {
    return this.#queue.run(() => guarded(`Wallet ${label}`, body));
  }

  open(owner: object, { path, password }: OpenWalletRequest): Promise<string> {
    return this.#enter('open', path, async () => {
      const open = () => this.#take(owner, 'open', this.calls.open(path, password));
      try {
        return await open();
      } catch (error) {
        await this.#recoverFromFailedOpen(error, path);
        return open();
      }
    });
  }

  restore(owner: object, { seed, path, password, passphrase }: RestoreWalletRequest): Promise<string> {
    return this.#enter('restore', path, () =>
      this.#take(owner, 'restore', this.calls.restore(seed, path, password, passphrase)),
    );
  }

  generate(owner: object, { path, password }: GenerateWalletRequest): Promise<string> {
    return this.#enter('generate', path, () =>
      this.#take(owner, 'generate', this.calls.generate(path, password)),
    );
  }

  /** Whether it closed in time. The owner has no wallet any more in either case. */
  async closeWallet(owner: object, budgetMs: number, isPaused: boolean): Promise<boolean> {
    const handle = this.#use.handleOf(owner);
    if (handle === null) {
      return true;
    }
    this.#use.dropHandle(owner);
    const closing = this.calls.closeWallet(handle);
    try {
      await answerWithin(closing, budgetMs);
      return true;
    } catch (error) {
      void this.#use.trackAbandonedClose(closing, isPaused);
      const consequence = isPaused
        ? 'it is reset before the next open'
        : 'the next open waits for that close instead of resetting under it';
      AppLogger.w(
        `Zano closeWallet did not land cleanly (${errorType(error)}); engine marked dirty — ${consequence}`,
      );
      this.#upkeep.scheduleClean();
      return false;
    }
  }

  /** Stops the owner's scan by a reset that saves nothing, which frees the calls parked in the engine too. */
  async resetUnder(owner: object, reason: string): Promise<void> {
    this.#use.dropHandle(owner);
    const reset = this.#use.trackReset(this.calls.reset());
    reset.catch(() => this.#upkeep.scheduleClean());
    const reply = await withTimeLimit(reset, engineLimits.interrupt, () => {
      throw new EngineBusyException('The wallet engine is still stopping the previous scan');
    });
    AppLogger.i(`Zano scan interrupted for ${reason}: ${summariseResponse(reply)}`);
  }

  /** Leaves the owner's wallet to the reset before the next one: a closed wallet must not keep the engine busy. */
  abandon(owner: object): void {
    this.#use.dropHandle(owner);
    this.#use.isDirty = true;
    this.#upkeep.scheduleClean();
  }

  async #enter(entrance: Entrance, path: string, take: () => Promise<string>): Promise<string> {
    this.#use.requireFree(actions[entrance]);
    return this.run(entrance, async () => {
      this.#use.requireFree(actions[entrance]);
      await this.#upkeep.clean();
      await this.#upkeep.ensureInitialized(path);
      return take();
    });
  }

  async #take(owner: object, entrance: Entrance, call: Promise<string>): Promise<string> {
    const reply = await withTimeLimit(call, engineLimits[entrance], () => {
      void this.#use.trackAbandonedOpen(this.#closeWhenLanded(call, entrance));
      throw new EngineUnresponsiveException(`The wallet engine did not respond to ${entrance} in time`);
    });
    try {
      this.#use.setHandle(owner, parseWalletHandle(reply, entrance));
    } catch (error) {
      this.#use.isDirty = true; // It may hold a wallet, and then refuses every other one.
      throw error;
    }
    return reply;
  }

  /** Nobody owns a wallet that arrives after its caller gave up. */
  async #closeWhenLanded(call: Promise<string>, entrance: Entrance): Promise<void> {
    const handle = await call.then((reply) => parseWalletHandle(reply, entrance)).catch(() => null);
    if (handle === null) {
      return;
    }
    AppLogger.w(`Zano ${entrance} answered late; closing its ownerless wallet.`);
    try {
      await answerWithin(this.calls.closeWallet(handle), engineLimits.ownerlessClose);
    } catch (error) {
      this.#use.isDirty = true;
      AppLogger.w(
        `Zano could not close the ownerless wallet left by an abandoned ${entrance} (${errorType(error)}); engine marked dirty.`,
      );
    }
  }

  /** Throws unless another try makes sense. */
  async #recoverFromFailedOpen(error: unknown, path: string): Promise<void> {
    if (!(error instanceof AppException) || error instanceof EngineBusyException) {
      throw error;
    }
    if (!this.#use.isFree) {
      AppLogger.w(
        `Zano open failed (${error}); not resetting — a native wallet call is still running inside the engine. The caller retries once it lands.`,
      );
      throw new EngineBusyException('The wallet engine is still busy with the previous wallet');
    }
    AppLogger.w(`Zano open failed (${error}); resetting the engine and retrying once.`);
    await this.#use.abandonedCloseEnded();
    await this.#upkeep.reset();
    await this.#upkeep.ensureInitialized(path);
  }
}

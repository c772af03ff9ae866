import type { Engines } from '#/platform/engines/engines';
import { EngineApi, type EngineCalls } from './engine_api';

/** Starts an engine when it is first needed, and anew when it is needed after its end. */
export class EngineStarter<Calls extends EngineCalls<Calls>> {
  readonly #engines: Engines;
  readonly #engine: string;
  readonly #onEnded: () => void;
  #running: Promise<EngineApi<Calls>> | null = null;

  /** `onEnded`: the process that `get` gives is gone, and all that was opened there. */
  constructor(engines: Engines, engine: string, onEnded: () => void = () => {}) {
    this.#engines = engines;
    this.#engine = engine;
    this.#onEnded = onEnded;
  }

  /** So that the first wallet needn't wait for it. Nothing is opened. */
  warmUp(): void {
    // Whoever needs the engine then tries again, and is told.
    this.get().catch(() => {});
  }

  /** The one that runs. */
  get(): Promise<EngineApi<Calls>> {
    this.#running ??= this.#start();
    return this.#running;
  }

  /** The same, for one wallet alone: who asks next gets another one. */
  take(): Promise<EngineApi<Calls>> {
    const taken = this.get();
    this.#running = null;
    return taken;
  }

  #start(): Promise<EngineApi<Calls>> {
    const starting = this.#engines.start(this.#engine).then((process) => new EngineApi<Calls>(process));
    const forget = () => {
      if (this.#running === starting) {
        this.#running = null;
        this.#onEnded();
      }
    };
    starting.then(({ ended }) => ended.then(forget), forget);
    return starting;
  }
}

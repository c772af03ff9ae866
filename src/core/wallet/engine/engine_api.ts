import type { EngineProcess } from '#/platform/engines/engines';
import type { Cancel } from '#/toolkit/cancel';
import { EngineStoppedException } from './engine_stopped_exception';

/** The calls that an engine answers, by their names. */
export type EngineCalls<Calls> = { readonly [Name in keyof Calls]: (...values: never[]) => unknown };

/**
 * The calls into one process of an engine: `api.call('balance', wallet)`. What was opened there is gone with the
 * process, so every later call is an `EngineStoppedException`.
 */
export class EngineApi<Calls extends EngineCalls<Calls>> {
  readonly #process: EngineProcess;
  readonly ended: Promise<void>;
  #hasEnded = false;

  constructor(process: EngineProcess) {
    this.#process = process;
    this.ended = process.ended.then(() => {
      this.#hasEnded = true;
    });
  }

  get hasEnded(): boolean {
    return this.#hasEnded;
  }

  async call<Name extends keyof Calls & string>(
    name: Name,
    ...values: Parameters<Calls[Name]>
  ): Promise<ReturnType<Calls[Name]>> {
    if (this.#hasEnded) {
      throw new EngineStoppedException();
    }
    return (await this.#process.call(name, ...values)) as ReturnType<Calls[Name]>;
  }

  onEvent(listener: (name: string, value: unknown) => void): Cancel {
    return this.#process.onEvent(listener);
  }

  async stop(): Promise<void> {
    await this.#process.stop();
    await this.ended;
  }
}

import type { EngineProcess } from '#/platform/engines/engines';
import type { MoneroCalls } from '#/platform/engines/monero_calls';

type CallName = keyof MoneroCalls;

/** The calls into the engine of one wallet: `api.call('balance', wallet)`. */
export class MoneroApi {
  readonly #process: EngineProcess;

  constructor(process: EngineProcess) {
    this.#process = process;
  }

  /** Resolves when the engine is gone, and the wallet with it. */
  get ended(): Promise<void> {
    return this.#process.ended;
  }

  async call<Name extends CallName>(
    name: Name,
    ...values: Parameters<MoneroCalls[Name]>
  ): Promise<ReturnType<MoneroCalls[Name]>> {
    return (await this.#process.call(name, ...values)) as ReturnType<MoneroCalls[Name]>;
  }

  async stop(): Promise<void> {
    await this.#process.stop();
    await this.#process.ended;
  }
}

import type { Cancel } from '#/toolkit/cancel';
import { reportUncaught } from '#/toolkit/report_uncaught';
import { errorFromRecord, errorToRecord } from '../wire/error_record';
import { EngineEndedError, type EngineProcess, type Engines } from './engines';

/** Answers the calls of one engine. Values are copied on their way, as between processes. */
export type FakeEngine = Readonly<Record<string, (...values: never[]) => unknown>>;
export type CreateFakeEngine = (emit: (name: string, value: unknown) => void) => FakeEngine;

export class FakeEngines implements Engines {
  readonly #engines: Readonly<Record<string, CreateFakeEngine>>;
  /** Every process that was started, the latest last. */
  readonly processes: FakeEngineProcess[] = [];

  constructor(engines: Readonly<Record<string, CreateFakeEngine>>) {
    this.#engines = engines;
  }

  async start(engine: string): Promise<EngineProcess> {
    const create = this.#engines[engine];
    if (!create) {
      throw new EngineEndedError(`There is no engine "${engine}".`);
    }
    const process = new FakeEngineProcess(create);
    this.processes.push(process);
    return process;
  }
}

export class FakeEngineProcess implements EngineProcess {
  readonly #methods: FakeEngine;
  readonly #listeners = new Set<(name: string, value: unknown) => void>();
  readonly #ending = Promise.withResolvers<void>();
  readonly ended = this.#ending.promise;

  constructor(create: CreateFakeEngine) {
    this.#methods = create((name, value) => {
      for (const listener of [...this.#listeners]) {
        try {
          listener(name, structuredClone(value));
        } catch (error) {
          reportUncaught(error);
        }
      }
    });
  }

  call(method: string, ...values: readonly unknown[]): Promise<unknown> {
    const answer = async () => {
      const called = this.#methods[method];
      if (!called) {
        throw new TypeError(`The engine has no method "${method}".`);
      }
      return structuredClone(await called(...(structuredClone(values) as never[])));
    };
    const ended = this.ended.then(() => {
      throw new EngineEndedError('The engine has ended.');
    });
    return Promise.race([
      ended,
      answer().catch((error) => {
        throw errorFromRecord(errorToRecord(error));
      }),
    ]);
  }

  onEvent(listener: (name: string, value: unknown) => void): Cancel {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }

  async stop(): Promise<void> {
    this.#ending.resolve();
  }

  /** Ends as a crash does: all who wait are told. */
  crash(): void {
    this.#ending.resolve();
  }
}

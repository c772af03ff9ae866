import type { Cancel } from '#/toolkit/cancel';

/**
 * A native wallet engine in a process of its own. Calls run side by side: one that never ends keeps no
 * other out. A call can't be cancelled; its answer still arrives when nobody waits for it any more.
 */
export interface EngineProcess {
  call(method: string, ...values: readonly unknown[]): Promise<unknown>;
  onEvent(listener: (name: string, value: unknown) => void): Cancel;
  /** Resolves when the process has ended, whoever ended it. */
  readonly ended: Promise<void>;
  stop(): Promise<void>;
}

export interface Engines {
  start(engine: string): Promise<EngineProcess>;
}

/** The engine is gone: it crashed, was stopped, or never started. */
export class EngineEndedError extends Error {
  override readonly name = 'EngineEndedError';
}

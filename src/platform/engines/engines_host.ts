/** A number names a running engine. What a page leaves running is stopped when it ends. */
export interface EnginesHost {
  start(engine: string): Promise<number>;
  call(engine: number, method: string, values: readonly unknown[]): Promise<unknown>;
  stop(engine: number): Promise<void>;
  /** Resolves when the engine has ended, also for one that ended long ago. */
  ended(engine: number): Promise<void>;
}

export interface EnginesHostEvents {
  'engines.event': [engine: number, name: string, value: unknown];
}

export interface EnginesHost {
  /** Answers a handle that later calls name. */
  start(engine: string): Promise<number>;
  call(handle: number, method: string, values: readonly unknown[]): Promise<unknown>;
  stop(handle: number): Promise<void>;
}

export interface EnginesHostEvents {
  'engines.event': [handle: number, name: string, value: unknown];
  'engines.ended': [handle: number];
}

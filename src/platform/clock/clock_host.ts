export interface ClockHost {
  /** Milliseconds since the machine started, its sleep included. */
  elapsed(): Promise<number>;
}

export interface ClockReading {
  /** Milliseconds that only ever grow, the machine's sleep included. */
  readonly elapsed: number;
  /** What to add to the machine's wall clock. Zero, unless a test moved the clock. */
  readonly wallShift: number;
}

export interface ClockHost {
  read(): Promise<ClockReading>;
}

export interface ClockHostEvents {
  /** A test moved the clocks. */
  'clock.changed': [reading: ClockReading];
}

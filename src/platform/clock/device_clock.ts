export interface DeviceClock {
  /** Wall clock, milliseconds since the epoch. The user can set it back. */
  now(): number;
  /** Milliseconds that only ever grow, also while the machine sleeps. The zero point means nothing. */
  elapsed(): number;
}

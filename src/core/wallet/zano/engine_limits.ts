/** Milliseconds that callers of the engine wait. What takes longer goes on without them. */
export const engineLimits = {
  /** For one turn in the queue, counted from when it is asked for. */
  queue: 60_000,
  idle: 60_000,
  open: 30_000,
  generate: 30_000,
  restore: 60_000,
  /** For init, resets, and what starts the sync or binds a node. */
  control: 10_000,
  read: 20_000,
  status: 5_000,
  /** For each step before a payment leaves: the engine does none while it reads many blocks. */
  build: 90_000,
  interrupt: 20_000,
  /** For calls that still run when a wallet is closed, or its scan is interrupted. */
  quiesceBeforeClose: 2_000,
  quiesceBeforeInterrupt: 5_000,
  abandonedClose: 5_000,
  ownerlessClose: 2_000,
  /** For what takes a wallet into the engine or out of it, before the engine itself is ended. */
  hopeless: 300_000,
  /** Before a dirty engine is reset without being asked. */
  dirtySettle: 2_000,
};

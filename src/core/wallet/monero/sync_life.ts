/** Whether the sync may go on. Whoever has waited for something looks again. */
export class SyncLife {
  isClosed = false;
  /** The app is in the background. */
  isPaused = false;
  /** The engine no longer has the wallet. */
  isHalted = false;

  get isActive(): boolean {
    return !this.isClosed && !this.isPaused && !this.isHalted;
  }
}

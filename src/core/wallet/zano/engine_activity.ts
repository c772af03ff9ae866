const idleAfterPolls = 10;

/** Whether the engine has loaded anything lately. */
export class EngineActivity {
  #idlePolls = idleAfterPolls;

  get isRecent(): boolean {
    return this.#idlePolls < idleAfterPolls;
  }

  note(syncSpeed: number): void {
    this.#idlePolls = syncSpeed < 1 ? Math.min(this.#idlePolls + 1, idleAfterPolls) : 0;
  }
}

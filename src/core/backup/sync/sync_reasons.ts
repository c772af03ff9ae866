/** Why a backup is due, since this device last looked at what it holds: what came later is in no generation yet. */
export class SyncReasons {
  #noted: readonly string[] = [];

  get sinceLook(): readonly string[] {
    return this.#noted;
  }

  note(reason: string): void {
    this.#noted = [...new Set([...this.#noted, reason])];
  }

  /** To be called right before the stores are read. */
  look(): void {
    this.#noted = [];
  }
}

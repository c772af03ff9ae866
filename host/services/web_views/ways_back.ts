interface HistoryEntry {
  readonly id: number;
}

/**
 * A page can add to its history by itself, or lead on as soon as it has come. The way back leaves out what nobody has touched
 * there, or people would never get past it.
 */
export class WaysBack {
  readonly #passed = new Set<number>();
  #isTouched = false;
  #last = Number.NaN;
  /** Where people are until the way back has led them to the last one. */
  #left = Number.NaN;

  /** Somebody uses the page, or goes elsewhere from there. */
  noteTouch(): void {
    this.#isTouched = true;
    if (!Number.isNaN(this.#left)) {
      this.#last = this.#left;
      this.#left = Number.NaN;
    }
  }

  /** To be told of the history whenever it may have changed. */
  follow(entries: readonly HistoryEntry[], index: number): void {
    const id = entries[index]?.id;
    if (id === undefined || id === this.#left || id === this.#last) {
      return;
    }
    this.#left = Number.NaN;
    const from = entries.findIndex((entry) => entry.id === this.#last);
    // Several can have been added at once.
    for (const entry of from >= 0 ? entries.slice(from, index) : []) {
      this.#passed.add(entry.id);
    }
    if (this.#isTouched) {
      this.#passed.delete(this.#last);
    }
    this.#isTouched = false;
    this.#last = id;
  }

  /** Undefined when nothing is left to go back to. */
  find<Entry extends HistoryEntry>(entries: readonly Entry[], index: number): Entry | undefined {
    return entries.slice(0, Math.max(0, index)).findLast(({ id }) => !this.#passed.has(id));
  }

  /** The page there can lead on before anybody hears that it has come. */
  take({ id }: HistoryEntry): void {
    this.#left = this.#last;
    this.#last = id;
    this.#isTouched = false;
  }

  /** The way back has led to its end. The history says so from its beginning, also when people stop it. */
  arrive(): void {
    this.#left = Number.NaN;
  }
}

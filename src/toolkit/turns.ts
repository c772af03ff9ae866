/** Runs one piece of work after the other, in the order in which they were handed in. */
export class Turns {
  #last: Promise<unknown> = Promise.resolve();

  /** The work of others goes on when this one fails. */
  take<T>(work: () => Promise<T>): Promise<T> {
    const result = this.#last.then(work);
    // Without what came of it: it may hold secrets, which nobody else keeps that long.
    this.#last = result.then(forget, forget);
    return result;
  }

  async settled(): Promise<void> {
    await this.#last;
  }
}

function forget(): void {}

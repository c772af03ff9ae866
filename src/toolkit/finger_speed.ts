/** What happened longer ago says nothing about the speed now. */
const memoryMs = 80;

/** Measures how fast a finger moves along one line. */
export class FingerSpeed {
  #moves: readonly { readonly place: number; readonly time: number }[] = [];

  /** In pixels and milliseconds. */
  add(place: number, time: number): void {
    this.#moves = [...this.#recent(time), { place, time }];
  }

  /** In pixels per millisecond; 0 when the finger has rested since. */
  at(time: number): number {
    const moves = this.#recent(time);
    const [first, last] = [moves[0], moves.at(-1)];
    return first && last && last.time > first.time
      ? (last.place - first.place) / (last.time - first.time)
      : 0;
  }

  #recent(time: number) {
    return this.#moves.filter((move) => time - move.time < memoryMs);
  }
}

export interface ShownPart {
  /** The first entry that is drawn, and the one after the last. */
  readonly first: number;
  readonly end: number;
  /** Pixels that the entries before and after them take. */
  readonly before: number;
  readonly after: number;
}

/** Knows where the entries of a long list lie. Those that were never drawn count with an estimate. */
export class ListLayout {
  readonly #estimate: number;
  /** Of the entries that were drawn, by their keys. */
  readonly #measured = new Map<string, number>();
  #keys: readonly string[] = [];
  #heights: number[] = [];
  /** Where each entry begins, and at last where the list ends. */
  #tops: number[] = [0];

  constructor(estimatedHeight: number) {
    this.#estimate = estimatedHeight;
  }

  /** The keys of all entries in their order. Heights that were measured stay with their keys. */
  place(keys: readonly string[]): void {
    this.#keys = keys;
    this.#heights = keys.map((key) => this.#measured.get(key) ?? this.#estimate);
    this.#tops = [0];
    this.#stackFrom(0);
  }

  /** The heights of the entries from `first` on. */
  measure(first: number, heights: readonly number[]): void {
    const changed = heights.findIndex((height, index) => this.#heights[first + index] !== height);
    if (changed < 0) {
      return;
    }
    for (const [index, height] of heights.entries()) {
      this.#heights[first + index] = height;
      this.#measured.set(this.#keys[first + index] ?? '', height);
    }
    this.#stackFrom(first + changed);
  }

  /** The entries between two places, counted in pixels from the beginning of the list. */
  between(top: number, bottom: number): ShownPart {
    const first = this.#indexAt(top);
    const end = Math.min(this.#indexAt(bottom) + 1, this.#keys.length);
    const [before = 0, from = 0, total = 0] = [this.#tops[first], this.#tops[end], this.#tops.at(-1)];
    return { first, end, before, after: total - from };
  }

  #stackFrom(first: number): void {
    let top = this.#tops[first] ?? 0;
    for (let index = first; index < this.#heights.length; index += 1) {
      top += this.#heights[index] ?? 0;
      this.#tops[index + 1] = top;
    }
  }

  #indexAt(place: number): number {
    let [low, high] = [0, Math.max(0, this.#keys.length - 1)];
    while (low < high) {
      const middle = Math.ceil((low + high) / 2);
      if ((this.#tops[middle] ?? 0) <= place) {
        low = middle;
      } else {
        high = middle - 1;
      }
    }
    return low;
  }
}

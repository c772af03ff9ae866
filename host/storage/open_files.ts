export interface OpenFile<T> {
  readonly path: string;
  readonly file: T;
}

/** The files that one page holds open, by the numbers that it knows them by. */
export class OpenFiles<T> {
  readonly #files = new Map<number, Promise<OpenFile<T>>>();
  #count = 0;

  async add(path: string, opening: Promise<T>): Promise<number> {
    const id = ++this.#count;
    const entry = opening.then((file) => ({ path, file }));
    this.#files.set(id, entry);
    entry.catch(() => this.#files.delete(id));
    await entry;
    return id;
  }

  get(id: number): Promise<OpenFile<T>> {
    const entry = this.#files.get(id);
    if (!entry) {
      throw new Error('The file is not open.');
    }
    return entry;
  }

  /** The page lets go of the file. */
  take(id: number): Promise<OpenFile<T>> {
    const entry = this.get(id);
    this.#files.delete(id);
    return entry;
  }

  /** Lets go of all, those too that are only just being opened. */
  async endAll(end: (file: T) => Promise<void>): Promise<void> {
    const entries = await Promise.allSettled(this.#files.values());
    this.#files.clear();
    await Promise.all(entries.map((entry) => entry.status === 'fulfilled' && end(entry.value.file)));
  }
}

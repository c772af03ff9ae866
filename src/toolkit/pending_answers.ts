/** Brings answers, which come in any order, to those who wait for them: each belongs to a question by its number. */
export class PendingAnswers<T = unknown> {
  readonly #pending = new Map<number, PromiseWithResolvers<T>>();

  /** To be asked for before the answer can come. */
  to(id: number): Promise<T> {
    const answer = Promise.withResolvers<T>();
    this.#pending.set(id, answer);
    return answer.promise;
  }

  /** An answer to no question that waits is dropped. So it is with `reject`. */
  resolve(id: number, value: T): void {
    this.#take(id)?.resolve(value);
  }

  reject(id: number, error: unknown): void {
    this.#take(id)?.reject(error);
  }

  /** For a partner who is gone. */
  rejectAll(createError: () => unknown): void {
    for (const { reject } of this.#pending.values()) {
      reject(createError());
    }
    this.#pending.clear();
  }

  #take(id: number): PromiseWithResolvers<T> | undefined {
    const answer = this.#pending.get(id);
    this.#pending.delete(id);
    return answer;
  }
}

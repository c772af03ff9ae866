import { randomInt } from 'node:crypto';
import type { WebAnswer } from '#/platform/web_views/web_views_host';

/** What the events of a page ask the app, until it has answered. */
export class PageQuestions {
  readonly #open = new Map<number, (answer: WebAnswer) => void>();
  /** By chance, because a view keeps its number when its page has ended: an answer to that one may still come. */
  #last = randomInt(2 ** 47);

  ask(take: (answer: WebAnswer) => void): number {
    this.#last += 1;
    this.#open.set(this.#last, take);
    return this.#last;
  }

  answer(question: number, answer: WebAnswer): void {
    const take = this.#open.get(question);
    this.#open.delete(question);
    take?.(answer);
  }

  /** False if it was answered before. */
  withdraw(question: number): boolean {
    return this.#open.delete(question);
  }
}

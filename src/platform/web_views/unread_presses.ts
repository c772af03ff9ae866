import { pressTimes } from '#/toolkit/navigation/press_times';

/** On whichever page it was. */
let last: { readonly at: number; readonly page: UnreadPresses | null } = {
  at: -pressTimes.quick,
  page: null,
};

/**
 * Whoever taps in the moment in which another site comes means the page before, and so does who taps on as fast as they can.
 * That one could have them do so, and then show a button of the other site in its place.
 */
export class UnreadPresses {
  #cameAt = Number.NEGATIVE_INFINITY;
  /** When it came, or people turned to it. */
  #newSince = 0;
  #isUnread = false;

  /** Another site's page has come to this place, shows something by now, or is in sight again. */
  begin(): void {
    this.#cameAt = performance.now();
    this.#beginAnew();
  }

  /**
   * To be asked once for each press. True: it was meant for what stood here before.
   * @param at By the press's own time, because a busy phone hears of it late
   */
  isNext(at: number): boolean {
    const isTooSoon = at - this.#cameAt < pressTimes.reaction;
    if (last.page !== this) {
      this.#beginAnew();
    }
    this.#isUnread &&= at - last.at < pressTimes.quick && at - this.#newSince < pressTimes.seen;
    last = { at, page: this };
    return isTooSoon || this.#isUnread;
  }

  /** A press has ended, wherever it began. Those who tap on do so from then. */
  noteEnd(at: number): void {
    last = { ...last, at };
  }

  #beginAnew(): void {
    this.#newSince = performance.now();
    this.#isUnread = true;
  }
}

import { pressTimes } from '#/toolkit/navigation/press_times';

/** On whichever page it was. */
let last: { readonly at: number; readonly page: UnreadPresses | null } = {
  at: -pressTimes.quick,
  page: null,
};

/**
 * Whoever taps as fast as they can when another site comes means the page before. That one could have them do so, and then
 * show a button of the other site in its place.
 */
export class UnreadPresses {
  #cameAt = 0;
  #isUnread = false;

  /** Another site's page has come to this place, or shows something by now. */
  begin(): void {
    this.#cameAt = performance.now();
    this.#isUnread = true;
  }

  /**
   * To be asked once for each press. True: it was meant for what stood here before.
   * @param at By the press's own time, because a busy phone hears of it late
   */
  isNext(at: number): boolean {
    if (last.page !== this) {
      this.begin();
    }
    this.#isUnread &&= at - last.at < pressTimes.quick && at - this.#cameAt < pressTimes.seen;
    last = { at, page: this };
    return this.#isUnread;
  }
}

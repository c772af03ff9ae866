import type { DeviceClock } from '#/platform/clock/device_clock';
import { Lanes } from '#/toolkit/lanes';
import { delay } from '#/toolkit/timers';
import { Turns } from '#/toolkit/turns';
import type { DappApprovalRequest } from './dapp_approval_request';
import { Patience } from './patience';

/** In characters. A message of a megabyte is still one that somebody can read and sign. */
export const longestPayload = 4_000_000;

/** In characters. Few messages and few answers are longer. */
const usualLength = 100_000;
/** The app reads and writes so many in a small part of that time. */
const charactersPerMs = 5_000;

/** Honest pages ask for two things at once. */
const mostQuestions = 2;

/**
 * The browser's tab, as the wallet knows it. Its pages may be hostile: whatever they ask, the person always reaches the
 * way out between two sheets.
 */
export class DappTab {
  /** Reads of the wallet wait for each other here, so that no page keeps the wallet busy for everybody else. */
  readonly reads = new Turns();
  /** Questions to the user's node: a page that sends thousands would cost the wallet that node. */
  readonly nodeReads = new Lanes(4);
  readonly #pauses = new Turns();
  readonly #questions = new Turns();
  #openQuestions = 0;
  #refusals = 0;
  readonly #patience: { readonly questions: Patience; readonly notices: Patience };
  #isAsking = false;

  constructor(
    readonly id: string,
    clock: Pick<DeviceClock, 'elapsed'>,
  ) {
    this.#patience = { questions: new Patience(clock), notices: new Patience(clock) };
  }

  /**
   * A pause beside each large request and each large answer. With one megabyte after the other, a page would else bring the
   * whole app to a halt, and nobody could leave it. Nobody waits for what a page that has gone had asked.
   */
  async pauseFor(length: number, hasLeft: () => boolean): Promise<void> {
    if (length > usualLength) {
      await this.#pauses.take(async () => hasLeft() || delay(length / charactersPerMs));
    }
  }

  /**
   * For all that ends in a sheet: a second one waits for the first. `refuse` is thrown to further ones, and to the second if
   * the person has said no meanwhile.
   */
  async takeTurn<T>(act: () => Promise<T>, refuse: () => Error): Promise<T> {
    if (this.#openQuestions === mostQuestions) {
      throw refuse();
    }
    this.#openQuestions += 1;
    const refusals = this.#refusals;
    try {
      return await this.#questions.take(async () => {
        if (this.#refusals > refusals) {
          throw refuse();
        }
        return act();
      });
    } finally {
      this.#openQuestions -= 1;
    }
  }

  /** One sheet at a time. */
  get isAsking(): boolean {
    return this.#isAsking;
  }

  /** Whoever has only read what can't be done has refused nothing, and is asked the next question. */
  patienceFor({ isNotice }: Pick<DappApprovalRequest, 'isNotice'>): Patience {
    return isNotice ? this.#patience.notices : this.#patience.questions;
  }

  /** Hears of each touch and key on its pages. */
  follow(surface: Pick<EventTarget, 'addEventListener'>): void {
    for (const type of ['click', 'keydown']) {
      surface.addEventListener(
        type,
        () => {
          this.#patience.questions.noteTouch();
          this.#patience.notices.noteTouch();
        },
        true,
      );
    }
  }

  /** `ask` gives whether the person said yes. */
  async ask(request: DappApprovalRequest, ask: () => Promise<boolean>): Promise<boolean> {
    this.#isAsking = true;
    let isYes = false;
    try {
      isYes = await ask();
      return isYes;
    } finally {
      this.#isAsking = false;
      this.#refusals += isYes ? 0 : 1;
      this.patienceFor(request).noteAnswer(isYes);
    }
  }
}

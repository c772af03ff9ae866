import { setTimeout as wait } from 'node:timers/promises';
import type { DevToolsSession } from '../../browser/devtools_pipe';
import { type PageMessage, WebDocument } from './web_document';

/** Frames beyond this are shown, but nobody listens to them. */
const frameLimit = 100;
/**
 * So many messages of a page are heard at once, and each further one takes its time. The app answers all of them, also while
 * people are elsewhere in it, and would have time for nothing else.
 */
const mostAtOnce = 500;
const messageMs = 2;

export interface PageFrame {
  readonly session: DevToolsSession;
  readonly document: Promise<WebDocument>;
  readonly number: number;
}

/** The documents that a page shows now, one in each frame. */
export class PageFrames {
  readonly #receive: (frame: PageFrame, document: WebDocument, message: PageMessage) => void;
  readonly #tellEnd: (frame: PageFrame) => void;
  readonly #frames = new Map<string, PageFrame>();
  #lastNumber = 0;
  /** When the time of all that was heard is over. */
  #heardUntil = 0;

  constructor(
    receive: (frame: PageFrame, document: WebDocument, message: PageMessage) => void,
    tellEnd: (frame: PageFrame) => void,
  ) {
    this.#receive = receive;
    this.#tellEnd = tellEnd;
  }

  /** By the frame's id, or the document's number. */
  find(wanted: string | number): PageFrame | undefined {
    return typeof wanted === 'string'
      ? this.#frames.get(wanted)
      : [...this.#frames.values()].find(({ number }) => number === wanted);
  }

  /** Hears what a frame's new document wants, as long as it is there. */
  async follow(session: DevToolsSession, id: string): Promise<void> {
    if (this.#frames.size === frameLimit) {
      return;
    }
    this.#lastNumber += 1;
    const frame: PageFrame = { session, number: this.#lastNumber, document: WebDocument.in(session, id) };
    this.#frames.set(id, frame);
    try {
      const document = await frame.document;
      while (this.#frames.get(id) === frame) {
        const messages = await document.nextMessages();
        for (const message of messages) {
          // What a page said in leaving would lie over the next one, and nothing would ever end it.
          if (this.#frames.get(id) === frame) {
            this.#receive(frame, document, message);
          }
        }
        await this.#pauseAfter(messages.length);
      }
    } catch {
      // It has ended.
    }
  }

  async #pauseAfter(messages: number): Promise<void> {
    const now = performance.now();
    this.#heardUntil = Math.max(this.#heardUntil, now) + messages * messageMs;
    const excess = this.#heardUntil - now - mostAtOnce * messageMs;
    // An advertisement that never stops talking would else hold up what the page around it says.
    const pause = Math.min(excess, messages * messageMs * this.#frames.size);
    if (pause > 0) {
      await wait(pause, null, { ref: false });
    }
  }

  /** Given a session, only if the frame still belongs to that: one that moves to another process is told of by both. */
  forget(id: string, session?: DevToolsSession): void {
    const frame = this.#frames.get(id);
    if (frame && (!session || frame.session === session)) {
      this.#frames.delete(id);
      this.#tellEnd(frame);
    }
  }

  forgetAll(session?: DevToolsSession): void {
    if (!session) {
      // The next page has said nothing yet. But it may be one of many through which a page leads itself.
      this.#heardUntil = Math.min(this.#heardUntil, performance.now() + mostAtOnce * messageMs);
    }
    for (const id of [...this.#frames.keys()]) {
      this.forget(id, session);
    }
  }
}

/*
 * Keeps each address it is asked to open, then returns `answer`, or throws it when it is an error.
 */
import type { LinkOpener } from './link_opener';

export class FakeLinkOpener implements LinkOpener {
  answer: boolean | Error = true;
  readonly opened: string[] = [];

  async open(url: string): Promise<boolean> {
    this.opened.push(url);
    if (this.answer instanceof Error) {
      throw this.answer;
    }
    return this.answer;
  }
}

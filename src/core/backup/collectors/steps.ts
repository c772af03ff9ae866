import { letPageDraw } from '#/toolkit/let_page_draw';

/** Work that can be interrupted at each `yield`, if whoever runs it wants that. */
export type Steps<T> = Generator<void, T>;

/** For stores that anybody can change as soon as the page draws. */
export function runAtOnce<T>(steps: Steps<T>): T {
  for (;;) {
    const { done, value } = steps.next();
    if (done) {
      return value;
    }
  }
}

/** For stores that others wait for meanwhile. */
export async function runInPieces<T>(steps: Steps<T>): Promise<T> {
  for (;;) {
    const { done, value } = steps.next();
    if (done) {
      return value;
    }
    await letPageDraw();
  }
}

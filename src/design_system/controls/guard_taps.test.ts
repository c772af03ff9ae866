// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { guardTaps } from './guard_taps';

/** One line below the other, as there is no layout here. */
const lineHeight = 40;
/**
 * The texts of the controls that were told to take no tap since the last change.
 */
const held = new Set<string | null>();
let view: HTMLElement;
/**
 * Added to every position, so that raising it moves the whole view without a change in its
 * elements.
 */
let top = 0;
/**
 * Kept from the stubbed ResizeObserver, so that the test can report a change of size when it
 * likes.
 */
let resize: () => void;

beforeEach(() => {
  top = 0;
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(onResize: () => void) {
        resize = onResize;
      }
      observe() {}
      disconnect() {}
    },
  );
  // A place is the index among paragraphs and buttons times 40: "Payment" starts third, at 80.
  vi.spyOn(HTMLElement.prototype, 'offsetTop', 'get').mockImplementation(function (this: HTMLElement) {
    return top + [...view.querySelectorAll('p, button')].indexOf(this) * lineHeight;
  });
  // Stands in for the real animation: it notes who is held, and checks that pointer events are off
  // for 500 ms.
  vi.spyOn(Element.prototype, 'animate').mockImplementation(function (this: Element, frames, duration) {
    expect([frames, duration]).toEqual([{ pointerEvents: ['none', 'none'] }, 500]);
    held.add(this.textContent);
    return new Animation();
  });
  view = document.createElement('div');
  view.innerHTML = '<button>Send</button><p>2 ZANO</p><button>Payment</button><button>All</button>';
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

test('what moves or appears takes no tap at first, and the rest does', async () => {
  const stop = guardTaps(view);
  const heldAfter = async (change: () => void) => {
    held.clear();
    change();
    // Mutation observers report in a microtask, so what they did can be read only after this wait.
    await Promise.resolve();
    return [...held];
  };
  const amount = view.querySelector('p') as HTMLElement;
  expect(await heldAfter(() => amount.append('3'))).toEqual([]);
  const banner = document.createElement('button');
  banner.textContent = 'Register';
  // The banner is new, and the two buttons below it move by 40, more than the 8 that are let pass.
  // "Send" stands above and stays free.
  expect(await heldAfter(() => amount.after(banner))).toEqual(['Register', 'Payment', 'All']);
  expect(await heldAfter(() => view.append(banner))).toEqual(['Payment', 'All', 'Register']);
  expect(await heldAfter(() => banner.remove())).toEqual([]);
  // Both notices make the guard look again, so the 300 are already known when the attribute
  // changes. The press doesn't bubble, but the view listens while capturing.
  for (const notice of [resize, () => amount.dispatchEvent(new Event('pointerdown'))]) {
    top += 300;
    notice();
    expect(await heldAfter(() => amount.toggleAttribute('title'))).toEqual([]);
  }
  // A change of nothing but "data-pressed" counts as a look as well, and holds nobody.
  top += 300;
  expect(await heldAfter(() => amount.toggleAttribute('data-pressed'))).toEqual([]);
  const payment = view.querySelectorAll('button')[1] as HTMLElement;
  payment.dispatchEvent(new Event('pointerdown', { bubbles: true }));
  // "Payment" moves from 80 to 120 here, yet stays free because it is pressed.
  expect(await heldAfter(() => amount.before(banner))).toEqual(['Register', 'All']);
  // The click ends the press, so the next move holds "Payment" again.
  payment.click();
  expect(await heldAfter(() => banner.remove())).toEqual(['Payment', 'All']);
  stop();
  // Without the stop, "Payment" and "All" would move up and be held.
  expect(await heldAfter(() => amount.remove())).toEqual([]);
});

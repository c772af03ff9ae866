// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { delay } from '../timers';
import { makeMissedClicks } from './missed_clicks';
import { pressTimes } from './press_times';

/** Of two like buttons, one above the other, the lower one is held. Gives what is clicked in the end. */
function hold(change: (held: HTMLElement, list: HTMLElement) => void): string[] {
  // Both have the same key, so only the text tells which one was clicked.
  document.body.innerHTML =
    '<ul><button data-key="delete">Ann</button><button data-key="delete">Bob</button></ul>';
  // The elements come in document order, whatever the selector's: the list, Ann, Bob. Bob is the
  // one held.
  const [list, other, held] = document.querySelectorAll<HTMLElement>('ul, button');
  if (!list || !other || !held) {
    return [];
  }
  const clicked: string[] = [];
  list.addEventListener('click', ({ target }) => clicked.push((target as HTMLElement).textContent));
  // happy-dom lays nothing out, so what is visible and what lies under the finger has to be given
  // by hand. From the start the point answers with Ann, who is there once Bob has moved.
  held.checkVisibility = () => held.isConnected;
  document.elementFromPoint = () => other;
  const stop = makeMissedClicks();
  const touch = { bubbles: true, cancelable: true, pointerId: 1, pointerType: 'touch', isPrimary: true };
  held.dispatchEvent(new PointerEvent('pointerdown', touch));
  // What a touch browser sends when a finger rests for long.
  held.dispatchEvent(new PointerEvent('contextmenu', touch));
  change(held, list);
  // The finger lifts over Ann. Dispatched pointer events bring no click of their own, so whatever
  // is in `clicked` was made by `makeMissedClicks`, and before this call returns, as nothing here
  // waits.
  other.dispatchEvent(new PointerEvent('pointerup', touch));
  stop();
  return clicked;
}

test.each([
  ['moves down', (held: HTMLElement) => Object.defineProperty(held, 'offsetTop', { value: 72 })],
  [
    'is scrolled away',
    (_: HTMLElement, list: HTMLElement) => {
      // Scrolling leaves Bob's `offsetTop` as it was, so a look at that alone would miss this
      // move.
      list.scrollTop = 72;
    },
  ],
])('what %s below a slow finger is pressed, and not the like button that takes its place', (_, change) => {
  expect(hold(change)).toEqual(['Bob']);
});

test('a text field that a slow hand has opened keeps its focus when the same hand taps once more', () => {
  const stop = makeMissedClicks();
  document.body.innerHTML = '<input><div data-covers="press"></div>';
  const [field, cover] = document.querySelectorAll<HTMLElement>('input, div');
  field?.focus();
  const press = { bubbles: true, isPrimary: true, pointerType: 'touch' };
  cover?.dispatchEvent(new PointerEvent('pointerdown', press));
  // The press on the cover isn't over yet, so the focus has to be back by the time this call
  // returns.
  field?.blur(); // As the browser does once a finger has lain there for half a second.
  expect(document.activeElement).toBe(field);
  cover?.dispatchEvent(new PointerEvent('pointerup', press));
  // After the press the field can be left as usual; a focus that came back now would hold people
  // in it.
  field?.blur();
  expect(document.activeElement).not.toBe(field);
  stop();
});

test('a tap right after a swipe over what doesn’t scroll presses, and one that stops a list doesn’t', async () => {
  const stop = makeMissedClicks();
  document.body.innerHTML = '<button>Back</button>';
  const button = document.querySelector('button') ?? expect.fail();
  document.elementFromPoint = () => button;
  let clicks = 0;
  button.addEventListener('click', () => {
    clicks += 1;
  });
  const touch = { bubbles: true, cancelable: true, isPrimary: true, pointerType: 'touch' };
  // Every gesture starts at 0, so a `clientX` of 0 at its end is a tap and 200 a swipe. The wait
  // lets a click that comes late arrive before the clicks are counted.
  const move = (target: Element, pointerId: number, clientX: number, end = 'pointerup') => {
    target.dispatchEvent(new PointerEvent('pointerdown', { ...touch, pointerId }));
    target.dispatchEvent(new PointerEvent(end, { ...touch, pointerId, clientX }));
    return delay(2 * pressTimes.click);
  };
  await move(button, 1, 0);
  expect(clicks).toBe(0); // The browser makes this click.
  // This swipe ends with a `pointerup`, so the browser has scrolled nothing and the tap after it
  // is meant as a press.
  await move(document.body, 2, 200);
  await move(button, 3, 0);
  expect(clicks).toBe(1);
  // Browsers send `pointercancel` when they take a touch over for scrolling. The tap that follows
  // only stops the list, so the count stays at 1.
  await move(document.body, 4, 0, 'pointercancel');
  await move(button, 5, 0);
  expect(clicks).toBe(1);
  stop();
});

test('a busy phone that makes its own clicks after those made here presses nothing twice', async () => {
  const stop = makeMissedClicks();
  document.body.innerHTML = '<button>1</button><button>2</button>';
  const buttons = [...document.querySelectorAll('button')];
  const clicked: string[] = [];
  document.body.addEventListener('click', ({ target }) => clicked.push((target as Element).textContent));
  const touch = { bubbles: true, cancelable: true, isPrimary: true, pointerType: 'touch' };
  // Begins with a swipe, since a tap without one before it is left to the browser. Its id of 10
  // keeps it apart from the taps, which have 0 and 1.
  document.body.dispatchEvent(new PointerEvent('pointerdown', { ...touch, pointerId: 10 }));
  document.body.dispatchEvent(new PointerEvent('pointerup', { ...touch, pointerId: 10, clientX: 200 }));
  for (const [pointerId, button] of buttons.entries()) {
    document.elementFromPoint = () => button;
    button.dispatchEvent(new PointerEvent('pointerdown', { ...touch, pointerId }));
    button.dispatchEvent(new PointerEvent('pointerup', { ...touch, pointerId }));
    await delay(2 * pressTimes.click);
  }
  // Both clicks come after both taps, so it wouldn't do to remember the last press alone: the
  // click of pointer 0 arrives when pointer 1 has long been up.
  for (const [pointerId, button] of buttons.entries()) {
    const late = new PointerEvent('click', { ...touch, pointerId });
    // Events that a script dispatches aren't trusted; this lets them pass for the browser's own.
    Object.defineProperty(late, 'isTrusted', { value: true });
    button.dispatchEvent(late);
  }
  // If the late clicks got through to the body, this would be 1, 2, 1, 2.
  expect(clicked).toEqual(['1', '2']);
  stop();
});

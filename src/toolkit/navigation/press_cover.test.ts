// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { coverLastPress, followPresses, holdTime, noteHold, startPatientTimer } from './press_cover';

/** A slow hand, which gets longer to see what has come. */
const pressMs = 300;
const unreadMs = 600;
const glideMs = 280;
const frameMs = 16;

// Presses are measured by the times of their events and by performance.now(), so a tap lasts 300
// ms here when the fake clock moves on by 300 between its two events.
beforeEach(() => {
  vi.useFakeTimers();
});
// What the module remembers of the hand isn't reset here: the last four durations go on into the
// next test. Where the speed of the hand matters, a test first has to tap often enough to push
// them out.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  document.body.replaceChildren();
});

test('what glides to where somebody has pressed can be pressed as soon as the rest of its page', () => {
  document.body.innerHTML = '<button>Show the phrase</button><button>5</button>';
  const [row, digit] = document.querySelectorAll('button');
  // The buttons lie in the body too, but a cover is the only div there.
  const covers = () => document.querySelectorAll('body > div').length;
  let under = row;
  document.elementsFromPoint = () => (under ? [under] : []);
  const stop = followPresses();
  row?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, pointerId: 1 }));
  vi.advanceTimersByTime(pressMs);
  row?.dispatchEvent(new PointerEvent('pointerup', { bubbles: true, pointerId: 1 }));
  row?.dispatchEvent(new PointerEvent('click', { bubbles: true, pointerId: 1, detail: 1 }));
  // The first call covers at once, because "Show the phrase" is neither a label nor a digit and so
  // gives no sign to compare. The function it returns does nothing then.
  coverLastPress()();
  vi.advanceTimersByTime(glideMs);
  // The click has also begun to look for what takes the row's place. That look ends as soon as the
  // press is covered; otherwise the digit that arrives after 280 ms would get a cover of its own,
  // which would end later than 600 ms.
  under = digit;
  vi.advanceTimersByTime(unreadMs - glideMs - 1);
  expect(covers()).toBe(1);
  // The time of the cover starts only after a frame, so 600 ms alone would not be enough.
  vi.advanceTimersByTime(1 + frameMs);
  expect(covers()).toBe(0);
  stop();
});

test.each([
  { taps: 3, pressFor: 100, pause: 200, pressed: 2 }, // A quick hand wants to go on.
  { taps: 2, pressFor: 900, pause: 500, pressed: 0 },
  { taps: 1, pressFor: 300, pause: 700, pressed: 1 },
  { taps: 9, pressFor: 300, pause: 400, pressed: 7 }, // By then it has been seen.
  { taps: 2, pressFor: 100, pause: 500, pressed: 0, frame: 900 }, // A slow phone.
])(
  '$taps taps of $pressFor ms go on after $pause ms where a page has come, and $pressed press it',
  ({ taps, pressFor, pause, pressed, frame = frameMs }) => {
    const button = document.body.appendChild(document.createElement('button'));
    // The click finds the same button still there and brings no cover, so the only one in this
    // test is that of the new page.
    document.elementsFromPoint = () => [button];
    const onPressed = vi.fn();
    button.addEventListener('click', onPressed);
    const stop = followPresses();
    const tap = () => {
      // Events sent by hand hit whatever they are sent to, so this picks what a finger would find
      // on top. A tap that begins on the cover also ends there, even if the cover goes meanwhile.
      const target = document.querySelector('[data-covers]') ?? button;
      target.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, pointerId: 1 }));
      vi.advanceTimersByTime(pressFor);
      target.dispatchEvent(new PointerEvent('pointerup', { bubbles: true, pointerId: 1 }));
      target.dispatchEvent(new PointerEvent('click', { bubbles: true, pointerId: 1, detail: 1 }));
    };
    for (let last = 0; last < 5; last += 1) {
      tap(); // Each hand is known by its last ones.
    }
    vi.advanceTimersByTime(1_000);
    onPressed.mockClear();
    // The cover counts from the first frame. With one of 900 ms, the second quick tap, which
    // begins after 500 + 100 + 500 = 1,100 ms, still hits it.
    vi.stubGlobal('requestAnimationFrame', (draw: () => void) => setTimeout(draw, frame));
    coverLastPress()();
    for (let next = 0; next < taps; next += 1) {
      vi.advanceTimersByTime(pause);
      tap();
    }
    // With nine taps of 300 ms, the first ends at 700 ms and makes the cover stay for another 600.
    // The second begins at 1,100 and is lost too, but a cover is prolonged only once here, so
    // seven get through.
    expect(onPressed).toHaveBeenCalledTimes(pressed);
    stop();
  },
);

test.each([
  { next: 'Restore', isPressed: true },
  { next: '0', isPressed: false },
])('a quick hand that taps once more after 400 ms presses "$next": $isPressed', ({ next, isPressed }) => {
  document.body.innerHTML = `<button>Create</button><button>${next}</button>`;
  const [create, other] = document.querySelectorAll('button');
  if (other) {
    // Nothing is laid out here, and a button without a size lies under no press. This square has
    // the press at 0, 0 strictly inside its edges.
    other.getBoundingClientRect = () => new DOMRect(-20, -20, 40, 40);
  }
  const stop = followPresses();
  for (let tap = 0; tap < 5; tap += 1) {
    create?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, pointerId: 1 }));
    vi.advanceTimersByTime(150);
    create?.dispatchEvent(new PointerEvent('pointerup', { bubbles: true, pointerId: 1 }));
  }
  coverLastPress()();
  vi.advanceTimersByTime(400);
  // After the short wait of a quick hand, "Restore" is free. Above the "0" a second wait follows,
  // since a tap there would type, and it is over by 600 ms.
  expect(document.querySelector('[data-covers]') === null).toBe(isPressed);
  vi.advanceTimersByTime(200);
  expect(document.querySelector('[data-covers]')).toBeNull();
  stop();
});

test.each([
  [150, 300, 150, 300],
  [80, 80, 80, 80],
])('taps that go on begin no PIN, however quick or uneven the hand is (%i, %i)', (...presses) => {
  document.body.innerHTML = '<button>Create</button><button>0</button>';
  const [create, zero] = document.querySelectorAll('button');
  if (zero) {
    zero.getBoundingClientRect = () => new DOMRect(-20, -20, 40, 40);
  }
  const stop = followPresses();
  const tap = (target: Element | null | undefined, pressFor: number) => {
    // Fails as soon as a tap finds no cover, which is when it would have typed the 0.
    expect(target).toBeTruthy();
    target?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, pointerId: 1 }));
    vi.advanceTimersByTime(pressFor);
    target?.dispatchEvent(new PointerEvent('pointerup', { bubbles: true, pointerId: 1 }));
  };
  // Four presses are as many as are remembered, so the hand is known by these alone.
  for (const pressFor of presses) {
    tap(create, pressFor);
  }
  coverLastPress()();
  for (const pressFor of presses) {
    vi.advanceTimersByTime(400);
    // Each release on the cover starts its time anew while a digit lies below. Without that, the
    // uneven hand would get no longer stay, as this otherwise needs all four presses to be slow.
    tap(document.querySelector('[data-covers]'), pressFor);
  }
  vi.advanceTimersByTime(1_000);
  expect(document.querySelector('[data-covers]')).toBeNull();
  stop();
});

test.each([
  { now: 'Save', covers: 1 },
  { now: '5', covers: 0 }, // Everybody types the same one twice.
])('the on-screen keyboard goes after "5", and $now lies there', ({ now, covers }) => {
  const viewport = new EventTarget();
  // Has to be there before followPresses, which listens to the viewport it finds at that moment.
  vi.stubGlobal('visualViewport', viewport);
  document.body.innerHTML = `<button>5</button><button>${now}</button>`;
  const [digit, next] = document.querySelectorAll('button');
  document.elementsFromPoint = () => (next ? [next] : []);
  const stop = followPresses();
  const coversAfter = (type: string) => {
    digit?.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerId: 1 }));
    viewport.dispatchEvent(new Event('resize'));
    return document.querySelectorAll('body > div').length;
  };
  // While the finger is down, the resize is ignored. After its release the sign "5" is compared
  // with what lies there: "Save" has none and is covered, another "5" is left free.
  expect([coversAfter('pointerdown'), coversAfter('pointerup')]).toEqual([0, covers]);
  stop();
});

test.each([
  { label: 'Back', pressFor: 300, covers: 1 },
  { label: 'Back', pressFor: 100, covers: 0 },
  { label: '5', pressFor: 300, covers: 0 },
])(
  'after $pressFor ms on "$label" of a step, that of the step before lies there',
  ({ label, pressFor, covers }) => {
    document.body.innerHTML = '<button></button><button></button>';
    const [pressed, next] = document.querySelectorAll('button');
    for (const button of document.querySelectorAll('button')) {
      // The label is what counts as the sign of a button, even before a digit in its text.
      button.ariaLabel = label;
    }
    document.elementsFromPoint = () => (next ? [next] : []);
    const stop = followPresses();
    for (let tap = 0; tap < 5; tap += 1) {
      pressed?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, pointerId: 1 }));
      vi.advanceTimersByTime(pressFor);
      pressed?.dispatchEvent(new PointerEvent('pointerup', { bubbles: true, pointerId: 1 }));
    }
    pressed?.dispatchEvent(new PointerEvent('click', { bubbles: true, pointerId: 1, detail: 1 }));
    vi.advanceTimersByTime(100);
    // The same label on another button passes for the same control only if the hand is quick or
    // the label is a digit.
    expect(document.querySelectorAll('body > div').length).toBe(covers);
    stop();
  },
);

test('who types on before a busy phone has made the last click finds the next key free', () => {
  document.body.innerHTML = '<button>5</button><button>6</button>';
  const [digit, next] = document.querySelectorAll('button');
  document.elementsFromPoint = (x) => (x > 0 && next ? [next] : []);
  const stop = followPresses();
  digit?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, pointerId: 1 }));
  digit?.dispatchEvent(new PointerEvent('pointerup', { bubbles: true, pointerId: 1 }));
  next?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, pointerId: 2, clientX: 90 }));
  // The last press is now the one at 90, further than 18 from this click at 0, so the click looks
  // for nothing. Otherwise it would find "6" instead of "5" and cover the key in use.
  digit?.dispatchEvent(new PointerEvent('click', { bubbles: true, pointerId: 1, detail: 1 }));
  vi.advanceTimersByTime(100);
  expect(document.querySelectorAll('body > div').length).toBe(0);
  stop();
});

test('who holds a control to have it do something else isn’t slow, nor is a thumb that rests beside them', () => {
  const stop = followPresses();
  const button = document.body.appendChild(document.createElement('button'));
  const press = (type: string, on: HTMLElement) =>
    on.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerId: 1 }));
  const holdTimeAfter = (ms: number, { isHold = false, on = button as HTMLElement } = {}) => {
    press('pointerdown', on);
    vi.advanceTimersByTime(ms);
    if (isHold) {
      noteHold();
    }
    press('pointerup', on);
    press('pointerdown', button);
    press('pointerup', button);
    return holdTime();
  };
  // Each call adds two durations, here 100 and 0, so two calls replace all four.
  holdTimeAfter(100);
  holdTimeAfter(100); // By now it counts no more that somebody was slow before.
  expect(holdTimeAfter(600, { isHold: true })).toBe(500);
  expect(holdTimeAfter(600, { on: document.body })).toBe(500);
  // One press of 500 ms or more among the last four is enough, so the quick tap after it changes
  // nothing.
  expect(holdTimeAfter(600)).toBe(1_600);
  stop();
});

test('who types on quickly finds the key again on which the last press lay', () => {
  document.elementsFromPoint = () => [];
  const stop = followPresses();
  const press = (type: string, clientX: number) =>
    window.dispatchEvent(new PointerEvent(type, { pointerId: 1, clientX }));
  press('pointerdown', 0);
  press('pointerup', 0);
  coverLastPress()();
  for (let digit = 1; digit <= 5; digit += 1) {
    press('pointerdown', digit * 90);
    vi.advanceTimersByTime(100);
    press('pointerup', digit * 90);
    vi.advanceTimersByTime(50);
  }
  // The cover waits only for fingers near its own place. These are 90 or more away, so it goes
  // while the typing, 750 ms in all, is still under way.
  expect(document.querySelectorAll('body > div').length).toBe(0);
  stop();
});

test('what goes by itself stays for a finger that presses it, and for the click that follows', () => {
  const stop = followPresses();
  const go = vi.fn();
  startPatientTimer(100, go);
  window.dispatchEvent(new PointerEvent('pointerdown', { pointerId: 1 }));
  // Still below the 1,600 ms after which a finger only rests, so the action, due after 100, keeps
  // waiting.
  vi.advanceTimersByTime(1_500);
  window.dispatchEvent(new PointerEvent('pointerup', { pointerId: 1 }));
  // After a release one more short wait follows, in which the click can arrive.
  vi.advanceTimersByTime(1);
  expect(go).not.toHaveBeenCalled();
  vi.advanceTimersByTime(100);
  expect(go).toHaveBeenCalledOnce();

  // A thumb that only rests on the edge holds up nothing.
  window.dispatchEvent(new PointerEvent('pointerdown', { pointerId: 2 }));
  startPatientTimer(100, go);
  vi.advanceTimersByTime(1_500);
  expect(go).toHaveBeenCalledOnce();
  // By now the finger has lain there for 1,800 ms and no longer counts as pressing.
  vi.advanceTimersByTime(300);
  expect(go).toHaveBeenCalledTimes(2);
  stop();
});

test('an Enter that is held down counts once, also for what is there next, but writes many lines', () => {
  const stop = followPresses();
  const [field, lines] = [document.createElement('input'), document.createElement('textarea')];
  document.body.append(field, lines);
  const heard: string[] = [];
  // Hears only what followPresses lets through, since that listens on the window in the capture
  // phase, before the body.
  document.body.addEventListener('keydown', ({ target }) => heard.push((target as Element).localName));
  const hold = (element: Element, repeat: boolean) =>
    element.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', repeat, bubbles: true }));
  hold(field, false);
  hold(field, true);
  // This Enter went down in the field, so its repeats are stopped here, although a textarea may
  // have them.
  hold(lines, true);
  expect(heard).toEqual(['input']);
  // A fresh press makes the textarea the place where the key is held, and its repeats pass from
  // then on.
  hold(lines, false);
  hold(lines, true);
  expect(heard).toEqual(['input', 'textarea', 'textarea']);
  stop();
});

// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { coverLastPress, followPresses, startPatientTimer } from './press_cover';

/** A slow hand, which gets longer to see what has come. */
const pressMs = 300;
const unreadMs = 500;
const glideMs = 280;

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  document.body.replaceChildren();
});

test('what glides to where somebody has pressed can be pressed as soon as the rest of its page', () => {
  document.body.innerHTML = '<button>Show the phrase</button><button>5</button>';
  const [row, digit] = document.querySelectorAll('button');
  const covers = () => document.querySelectorAll('body > div').length;
  let under = row;
  document.elementsFromPoint = () => (under ? [under] : []);
  const stop = followPresses();
  row?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, pointerId: 1 }));
  vi.advanceTimersByTime(pressMs);
  row?.dispatchEvent(new PointerEvent('pointerup', { bubbles: true, pointerId: 1 }));
  row?.dispatchEvent(new PointerEvent('click', { bubbles: true, pointerId: 1, detail: 1 }));
  coverLastPress()();
  vi.advanceTimersByTime(glideMs);
  under = digit;
  vi.advanceTimersByTime(unreadMs - glideMs - 1);
  expect(covers()).toBe(1);
  vi.advanceTimersByTime(1);
  expect(covers()).toBe(0);
  stop();
});

test('what the on-screen keyboard pushes to where somebody has pressed takes no second tap', () => {
  const viewport = new EventTarget();
  vi.stubGlobal('visualViewport', viewport);
  const stop = followPresses();
  const [down, up] = ['pointerdown', 'pointerup'].map((type) => new PointerEvent(type, { pointerId: 1 }));
  const coversAfter = (event: Event | undefined) => {
    window.dispatchEvent(event ?? expect.fail());
    viewport.dispatchEvent(new Event('resize'));
    return document.querySelectorAll('body > div').length;
  };
  expect([coversAfter(down), coversAfter(up)]).toEqual([0, 1]);
  stop();
});

test('what goes by itself stays for a finger that presses it, and for the click that follows', () => {
  const stop = followPresses();
  const go = vi.fn();
  startPatientTimer(100, go);
  window.dispatchEvent(new PointerEvent('pointerdown', { pointerId: 1 }));
  vi.advanceTimersByTime(900);
  window.dispatchEvent(new PointerEvent('pointerup', { pointerId: 1 }));
  vi.advanceTimersByTime(1);
  expect(go).not.toHaveBeenCalled();
  vi.advanceTimersByTime(100);
  expect(go).toHaveBeenCalledOnce();
  stop();
});

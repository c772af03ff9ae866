// @vitest-environment happy-dom
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { KeypadKey } from '#/core/money/keypad_input';
import { Cubit } from '#/toolkit/bloc';
import { sampleSwapState } from '../../testing/sample_swap_state';
import {
  UnifiedSwapAmountChanged,
  UnifiedSwapAmountSideChanged,
  type UnifiedSwapEvent,
} from '../unified_swap_event';
import type { UnifiedSwapState } from '../unified_swap_state';
import { useTypedAmount } from './use_typed_amount';

/**
 * Takes the place of the swap bloc, as the hook needs no more than a state holder and a function
 * for events. An amount that is handed over is noted in sent and becomes the state's amount at
 * once.
 */
class Form extends Cubit<UnifiedSwapState> {
  readonly sent: string[] = [];

  constructor() {
    super(sampleSwapState().copyWith({ amountText: '5', rateType: 'fixed' }));
  }

  readonly add = (event: UnifiedSwapEvent) => {
    if (event instanceof UnifiedSwapAmountChanged) {
      this.sent.push(event.text);
      this.change({ amountText: event.text });
    } else if (event instanceof UnifiedSwapAmountSideChanged) {
      // The fixed 80 differs from anything typed, so a test can tell a figure of the state from
      // one of the keypad.
      this.change({ amountSide: event.side, amountText: '80' });
    }
  };

  change(changes: Partial<UnifiedSwapState>): void {
    this.emit(this.state.copyWith(changes));
  }
}

let form: Form;

beforeEach(() => {
  vi.useFakeTimers();
  form = new Form();
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

function open() {
  const { result, unmount } = renderHook(() => useTypedAmount(form, form.add));
  const press = (...keys: KeypadKey[]) => {
    for (const key of keys) {
      // One act for each key: press builds on the text of the last render, so the next key needs
      // the callback of a new one.
      act(() => result.current.press(key));
    }
  };
  return { result, press, unmount };
}

const wait = (ms: number) => act(() => vi.advanceTimersByTime(ms));

test('keys show at once, and are handed over together when the fingers rest', () => {
  const { press, result } = open();
  press('one', 'two');
  wait(449);
  // One millisecond before the rest of 450 is over, this key starts it anew. Nothing has been sent
  // 898 ms after the second key, and the next millisecond sends 5123 once.
  press('three');
  wait(449);
  expect([result.current.typed, form.sent]).toEqual(['5123', []]);
  wait(1);
  expect(form.sent).toEqual(['5123']);
});

test('what the state doesn’t have yet can be dropped, or handed over early, but never twice', () => {
  const { press, result } = open();
  press('one');
  act(() => result.current.drop());
  expect(result.current.typed).toBe('5');
  // Builds on the 5 that drop has restored, hence 52 and not 512.
  press('two');
  act(() => result.current.flush());
  wait(1000);
  expect(form.sent).toEqual(['52']);
});

test('the first digit after a change of sides replaces the amount; deleting shortens it', () => {
  const { press, result } = open();
  act(() => result.current.changeSide('receive'));
  press('seven', 'one');
  expect(result.current.typed).toBe('71');
  // Drops the pending 71 and shows 80 again. Backspace doesn't replace the amount but leaves 8,
  // and it ends the replacing, so the next digit makes 81.
  act(() => result.current.changeSide('send'));
  press('backspace', 'one');
  expect(result.current.typed).toBe('81');
});

test('a late maximum doesn’t take the place of what was typed since, an amount of another asset does', async () => {
  const { press, result } = open();
  press('one');
  await act(async () => form.change({ amountText: '9' }));
  expect(result.current.typed).toBe('51');
  // Another asset changes what the figure means, so the pending 51 is forgotten together with its
  // timer.
  await act(async () => form.change({ amountText: '', from: form.state.to }));
  wait(1000);
  expect([result.current.typed, form.sent]).toEqual(['', []]);
});

test('nothing is sent after the form has gone', () => {
  const { press, unmount } = open();
  press('one');
  unmount();
  wait(1000);
  expect(form.sent).toEqual([]);
});

import { useEffect, useRef, useState } from 'react';
import { applyKeypadKey, type KeypadKey } from '#/core/money/keypad_input';
import type { StateHolder } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';
import { useBlocListener } from '#/toolkit/use_bloc_listener';
import type { SwapScreenProps } from '../swap_screen_props';
import { UnifiedSwapAmountChanged, UnifiedSwapAmountSideChanged } from '../unified_swap_event';
import type { SwapAmountSide } from '../unified_swap_fields';
import type { UnifiedSwapState } from '../unified_swap_state';

interface TypedAmount {
  /** What the keypad has written. It runs ahead of the state. */
  readonly typed: string;
  readonly press: (key: KeypadKey) => void;
  readonly set: (text: string) => void;
  /** Hands over what has been typed. To be called before anything that goes on with the amount. */
  readonly flush: () => void;
  /** Forgets what the state doesn't have yet. */
  readonly drop: () => void;
  readonly changeSide: (side: SwapAmountSide) => void;
}

/** Quotes are asked for when the fingers rest. */
const restMs = 450;

export function useTypedAmount(
  swap: StateHolder<UnifiedSwapState>,
  add: SwapScreenProps['add'],
): TypedAmount {
  const [typed, setTyped] = useState(swap.state.amountText);
  const pending = useRef<{ readonly text: string; readonly cancel: Cancel } | null>(null);
  const newSide = useRef<SwapAmountSide | null>(null);
  const forget = () => {
    pending.current?.cancel();
    pending.current = null;
  };
  const flush = () => {
    const { current } = pending;
    forget();
    if (current) {
      add(new UnifiedSwapAmountChanged({ text: current.text }));
    }
  };
  useEffect(() => () => pending.current?.cancel(), []);
  useBlocListener(swap, (now, before) => {
    const isRewritten = now.amountText !== before.amountText;
    // What somebody has typed since is newer than a late answer, if it still means the same.
    if (isRewritten && !(pending.current && isSameUnit(now, before))) {
      forget();
      setTyped(now.amountText);
    }
  });

  const set = (text: string) => {
    forget();
    newSide.current = null;
    pending.current = { text, cancel: startTimer(restMs, flush) };
    setTyped(text);
  };
  const drop = () => {
    forget();
    setTyped(swap.state.amountText);
  };
  return {
    typed,
    set,
    flush,
    drop,
    press(key) {
      const { amountSide, typingDecimals } = swap.state;
      const replaces = newSide.current === amountSide && key !== 'backspace' && key !== 'clear';
      set(applyKeypadKey(replaces ? '' : typed, key, typingDecimals));
    },
    changeSide(side) {
      drop();
      newSide.current = side;
      add(new UnifiedSwapAmountSideChanged({ side }));
    },
  };
}

function isSameUnit(a: UnifiedSwapState, b: UnifiedSwapState): boolean {
  return (
    a.status === b.status &&
    a.amountSide === b.amountSide &&
    a.amountDenomination === b.amountDenomination &&
    a.from === b.from &&
    a.to === b.to
  );
}

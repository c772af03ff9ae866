import { useEffect, useReducer } from 'react';
import type { Cancel } from './cancel';
import { startTimer } from './timers';

const second = 1000;

interface Countdown {
  /** In milliseconds; not below zero. */
  readonly remaining: number;
}

/** The whole seconds that are left. The component renders again whenever another one has passed. */
export function useCountdown(countdown: Countdown | null): number {
  const [, render] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    let cancel: Cancel = () => {};
    const wait = () => {
      const { remaining = 0 } = countdown ?? {};
      if (remaining > 0) {
        cancel = startTimer(remaining % second || second, () => {
          render();
          wait();
        });
      }
    };
    wait();
    return () => cancel();
  }, [countdown]);
  return Math.ceil((countdown?.remaining ?? 0) / second);
}

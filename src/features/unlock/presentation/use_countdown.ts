import { useEffect, useReducer } from 'react';
import type { PinCooldown } from '#/core/security/pin_cooldown';
import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';

const second = 1000;

/** The whole seconds that are left. The component renders again whenever another one has passed. */
export function useCountdown(cooldown: PinCooldown | null): number {
  const [, render] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    let cancel: Cancel = () => {};
    const wait = () => {
      if (cooldown?.isActive) {
        cancel = startTimer(cooldown.remaining % second || second, () => {
          render();
          wait();
        });
      }
    };
    wait();
    return () => cancel();
  }, [cooldown]);
  return cooldown?.secondsLeft ?? 0;
}

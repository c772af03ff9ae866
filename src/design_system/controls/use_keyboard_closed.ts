import { useEffect, useEffectEvent } from 'react';
import { deviceToken } from '#/platform/device';
import { sl } from '#/toolkit/locator';

/** Users can put the on-screen keyboard away without a word to the field that it writes into. */
export function useKeyboardClosed(onClosed: () => void): void {
  const call = useEffectEvent(onClosed);
  useEffect(() => {
    const { viewMetrics } = sl.get(deviceToken);
    let wasOpen = viewMetrics.value.keyboardHeight > 0;
    return viewMetrics.addListener(() => {
      const isOpen = viewMetrics.value.keyboardHeight > 0;
      if (wasOpen && !isOpen) {
        call();
      }
      wasOpen = isOpen;
    });
  }, []);
}

import { useCallback, useInsertionEffect, useRef } from 'react';

/** After a wait: tells whether the component is still there to use the answer. */
export function useIsShown(): () => boolean {
  const isShown = useRef(false);
  // The other kinds of effect also end while the component is hidden.
  useInsertionEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);
  return useCallback(() => isShown.current, []);
}

import { useEffect, useRef } from 'react';
import type { Cancel } from '../cancel';
import { sl } from '../locator';
import { type SnackBarOptions, snackBarsToken } from './snack_bars';

/**
 * For what a component has to say about itself, such as a refused input: each message takes the place of the one
 * before, and the last one goes with the component. After that nothing is said any more.
 */
export function useSnackBar(): (message: string, options?: SnackBarOptions) => void {
  const last = useRef<{ readonly message: string; readonly end: Cancel } | null>(null);
  const hasLeft = useRef(false);
  useEffect(() => {
    hasLeft.current = false;
    return () => {
      hasLeft.current = true;
      last.current?.end();
    };
  }, []);
  return (message, options) => {
    if (hasLeft.current) {
      return;
    }
    if (message !== last.current?.message) {
      last.current?.end();
    }
    last.current = { message, end: sl.get(snackBarsToken).show(message, options) };
  };
}

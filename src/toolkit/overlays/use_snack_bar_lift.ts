import { useLayoutEffect } from 'react';

/** Keeps snack bars clear of something that lies at the lower edge of the screen, this many pixels high. */
export function useSnackBarLift(height: number): void {
  useLayoutEffect(() => {
    const { style } = document.documentElement;
    style.setProperty('--snack-bar-lift', `${height}px`);
    return () => {
      style.removeProperty('--snack-bar-lift');
    };
  }, [height]);
}

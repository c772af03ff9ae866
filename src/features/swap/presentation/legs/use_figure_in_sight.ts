import { type RefObject, useEffect, useRef } from 'react';

/** A banner, or a field that has to be filled in, can take the figure's place. Who types wants to see what. */
export function useFigureInSight(typed: string): RefObject<HTMLOutputElement | null> {
  const figure = useRef<HTMLOutputElement>(null);
  const shown = useRef(typed);
  useEffect(() => {
    if (shown.current !== typed) {
      shown.current = typed;
      void figure.current?.scrollIntoView({ block: 'nearest' });
    }
  }, [typed]);
  return figure;
}

import { createContext, useContext, useEffectEvent, useLayoutEffect } from 'react';
import type { Layer } from './layers';

interface LayerMotion {
  readonly phase: Layer['phase'];
  /** The layer has arrived or is out of sight. */
  readonly end: () => void;
}

export const LayerMotionContext = createContext<LayerMotion | null>(null);

type Move = () => Promise<unknown> | null | undefined;

/** Moves what a route draws when the route comes and goes. It stays until `moveOut` has resolved. */
export function useRouteMotion(moveIn: Move, moveOut: Move): void {
  const motion = useContext(LayerMotionContext);
  const phase = motion?.phase;
  const move = useEffectEvent(() => {
    if (phase === 'entering') {
      return moveIn();
    }
    return phase === 'leaving' ? moveOut() : null;
  });
  const end = useEffectEvent(() => motion?.end());

  // biome-ignore lint/correctness/useExhaustiveDependencies: each phase has one motion.
  useLayoutEffect(() => {
    let isCurrent = true;
    void move()?.then(() => isCurrent && end());
    return () => {
      isCurrent = false;
    };
  }, [phase]);
}

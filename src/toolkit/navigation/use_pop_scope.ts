import { useEffectEvent, useLayoutEffect } from 'react';
import { useRoute } from './use_route';

/**
 * Lets a page or overlay refuse to be left by a system back, a tap outside or a drag. What the user wanted then
 * reaches `onRefused`, which may do something else, such as going back one step of a form.
 */
export function usePopScope(canPop: boolean, onRefused: () => void = () => {}): void {
  const route = useRoute();
  const refuse = useEffectEvent(onRefused);
  useLayoutEffect(() => {
    const scope = { canPop, onRefused: () => refuse() };
    route.popScopes.add(scope);
    return () => {
      route.popScopes.delete(scope);
    };
  }, [route, canPop]);
}

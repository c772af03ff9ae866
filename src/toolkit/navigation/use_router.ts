import { createContext, useContext } from 'react';
import type { Router } from './router';

/** Gives the router to everything below: `<RouterContext value={router}>`. */
export const RouterContext = createContext<Router | null>(null);

export function useRouter(): Router {
  const router = useContext(RouterContext);
  if (!router) {
    throw new Error('There is no router above this component');
  }
  return router;
}

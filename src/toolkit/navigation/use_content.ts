import { type ReactNode, useEffect, useState } from 'react';
import type { Route } from './route';

/**
 * What a route builds, or undefined while its code is being loaded. `React.lazy` would show a page no sooner than
 * 300 ms after it was asked for.
 */
export function useContent(route: Route): ReactNode {
  const [content, setContent] = useState(() => route.spec.build(route));
  useEffect(() => {
    if (content instanceof Promise) {
      content.then(setContent, (error) =>
        setContent(() => {
          throw error;
        }),
      );
    }
  }, [content]);
  return content instanceof Promise ? undefined : content;
}

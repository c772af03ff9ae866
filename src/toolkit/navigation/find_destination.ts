import { matchPath } from './match_path';
import type { PageDefinition, RouteDefinition, RouteMatch, ShellDefinition } from './route_definition';
import { RouteLocation } from './route_location';

const redirectLimit = 5;

export interface Destination {
  readonly match: RouteMatch;
  /** Null when there is no page at the location. */
  readonly page: PageDefinition | null;
  /** The shell that the page is a branch of. */
  readonly shell: ShellDefinition | null;
}

export class RedirectLimitError extends Error {
  override readonly name = 'RedirectLimitError';

  constructor(readonly location: string) {
    super(`More than ${redirectLimit} redirects, the last one to ${location}`);
  }
}

/** Follows the redirects from a location. The answer comes at once unless one of them has to wait. */
export function findDestination(
  routes: readonly RouteDefinition[],
  location: string,
  extra: unknown,
  redirects = 0,
): Destination | Promise<Destination> {
  const destination = findPage(routes, location, extra);
  const follow = (next: string | null) => {
    if (next === null) {
      return destination;
    }
    if (redirects === redirectLimit) {
      throw new RedirectLimitError(next);
    }
    return findDestination(routes, next, extra, redirects + 1);
  };
  const answer = destination.page?.redirect?.(destination.match) ?? null;
  return answer instanceof Promise ? answer.then(follow) : follow(answer);
}

/** The first page whose path fits, without a look at its redirect. */
export function findPage(routes: readonly RouteDefinition[], text: string, extra: unknown): Destination {
  const location = new RouteLocation(text);
  for (const route of routes) {
    const shell = 'branches' in route ? route : null;
    for (const page of 'branches' in route ? route.branches : [route]) {
      const parameters = matchPath(page.path, location.path);
      if (parameters) {
        return { match: { location, parameters, extra }, page, shell };
      }
    }
  }
  return { match: { location, parameters: {}, extra }, page: null, shell: null };
}

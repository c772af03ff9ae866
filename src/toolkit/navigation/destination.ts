import { RedirectLimitError, UnknownLocationError } from './navigation_errors';
import { RouteLocation } from './route_location';
import type { Redirect, RouteHit, RouteMatch, RouteTable } from './route_table';

const redirectLimit = 5;

/** Where a navigation ends up: a page of the table, or a location that can't be shown and why. */
export type Destination =
  | { readonly match: RouteMatch; readonly hit: RouteHit; readonly error: null }
  | { readonly match: RouteMatch; readonly hit: null; readonly error: unknown };

/**
 * Follows the redirects from a location: first the one for all locations, then the page's own, and again from
 * the start for each new location. The answer comes at once unless a redirect makes it wait.
 */
export function findDestination(
  table: RouteTable,
  redirectAll: Redirect | undefined,
  location: string,
  extra: unknown,
): Destination | Promise<Destination> {
  const follow = (text: string, redirects: number): Destination | Promise<Destination> => {
    const place = lookUp(table, text, extra);
    const { match, hit } = place;
    if (redirects > redirectLimit) {
      return { match, hit: null, error: new RedirectLimitError(redirectLimit, match.location) };
    }
    if (!hit) {
      return place;
    }
    const answer = andThen(
      redirectAll?.(match) ?? null,
      (forAll) => forAll ?? hit.page.redirect?.(match) ?? null,
    );
    return andThen(answer, (next) => (next === null ? place : follow(next, redirects + 1)));
  };
  const failed = (error: unknown): Destination => ({ ...lookUp(table, location, extra), hit: null, error });
  try {
    const destination = follow(location, 0);
    return destination instanceof Promise ? destination.catch(failed) : destination;
  } catch (error) {
    return failed(error);
  }
}

/** The page at a location, without a look at redirects. */
export function lookUp(table: RouteTable, text: string, extra: unknown): Destination {
  const location = RouteLocation.parse(text);
  const hit = table.find(location);
  const match: RouteMatch = { location, parameters: hit?.parameters ?? {}, extra };
  return hit ? { match, hit, error: null } : { match, hit, error: new UnknownLocationError(location) };
}

function andThen<A, B>(value: A | Promise<A>, next: (value: A) => B | Promise<B>): B | Promise<B> {
  return value instanceof Promise ? value.then(next) : next(value);
}

/*
 * Errors that can be told apart by class or by name, each with the path of the location it was
 * given in its message.
 */
import type { RouteLocation } from './route_location';

export class UnknownLocationError extends Error {
  override readonly name = 'UnknownLocationError';

  constructor(location: RouteLocation) {
    super(`No page at ${location.path}`);
  }
}

export class RedirectLimitError extends Error {
  override readonly name = 'RedirectLimitError';

  constructor(limit: number, location: RouteLocation) {
    super(`More than ${limit} redirects, the last one to ${location.path}`);
  }
}

/*
 * Any kind but 'none' counts as online; an empty list does not.
 */
import type { ConnectivityKind } from '#/platform/connectivity/connectivity';

export function isOnline(kinds: readonly ConnectivityKind[]): boolean {
  return kinds.some((kind) => kind !== 'none');
}

import type { ReactNode } from 'react';
import type { Route } from '#/toolkit/navigation/route';
import type { Router } from '#/toolkit/navigation/router';
import { showDialog } from '#/toolkit/overlays/show_dialog';

interface AppAlertOptions {
  /** What a screen reader announces: the alert's title. */
  readonly label: string;
  /** Whether a tap outside closes the alert; true when left out. */
  readonly barrierDismissible?: boolean;
}

/**
 * Shows an `AppAlert` above everything. Resolves with what its route is closed with, or null when the user leaves it
 * without a choice.
 */
export function showAppAlert<T>(
  router: Router,
  build: (route: Route<T>) => ReactNode,
  { label, barrierDismissible }: AppAlertOptions,
): Promise<T | null> {
  return showDialog<T>(router, build, { label, dismissible: barrierDismissible });
}

import type { ReactNode } from 'react';

/** The place for closing a keyboard that stays without a field. No browser leaves one behind, so nothing is done. */
export function StrandedKeyboardGuard({ children }: { children: ReactNode }) {
  return children;
}

import type { ReactNode } from 'react';

/** The way to an address that turns what arrives there into another coin. This version offers none. */
export function depositSectionFor(_address: string): ReactNode {
  return null;
}

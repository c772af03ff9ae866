import type { UnifiedSwapEvent } from './unified_swap_event';
import type { UnifiedSwapState } from './unified_swap_state';

/** What every part of the swap screen gets. */
export interface SwapScreenProps {
  readonly state: UnifiedSwapState;
  readonly add: (event: UnifiedSwapEvent) => void;
}

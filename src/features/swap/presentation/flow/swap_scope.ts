/*
 * Names the scope through which the flows share the swap's state.
 */
import type { StateScope } from '#/core/session/session_bloc';
import type { UnifiedSwapState } from '../unified_swap_state';

export type SwapScope = StateScope<UnifiedSwapState>;

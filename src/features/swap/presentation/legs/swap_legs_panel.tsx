import { useMemo } from 'react';
import { AccentSurface } from '#/design_system/surfaces/accent_surface';
import type { UnifiedSwapState } from '../unified_swap_state';
import { FlipRule } from './flip_rule';
import { PayLeg } from './pay_leg';
import { RateStrip } from './rate_strip';
import { ReceiveLeg } from './receive_leg';
import type { SwapLegsActions } from './swap_legs_actions';

interface SwapLegsPanelProps {
  readonly state: UnifiedSwapState;
  /** What the keypad has written so far. The state follows a moment later. */
  readonly typed: string;
  readonly actions: SwapLegsActions;
}

/** What is paid above what arrives. One of them is typed, the other follows from the quote. */
export function SwapLegsPanel({ state, typed, actions }: SwapLegsPanelProps) {
  const shown = { state, typed, actions };
  const [namesFrom, namesTo] = useNamedNetworks(state);
  return (
    <AccentSurface variant="card" padding="12px 14px">
      <PayLeg {...shown} showNetwork={namesFrom} />
      <FlipRule onFlip={actions.flip} />
      <ReceiveLeg {...shown} showNetwork={namesTo} />
      <RateStrip state={state} onRateTypeChanged={actions.changeRateType} />
    </AccentSurface>
  );
}

/** Looks through thousands of assets, so not at each key. */
function useNamedNetworks(state: UnifiedSwapState): readonly [from: boolean, to: boolean] {
  const { catalogue, from, to } = state;
  // biome-ignore lint/correctness/useExhaustiveDependencies: Nothing else of the state counts.
  return useMemo(() => [state.namesNetwork(from), state.namesNetwork(to)], [catalogue, from, to]);
}

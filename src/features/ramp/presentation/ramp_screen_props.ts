import type { RampEvent } from './state/ramp_event';
import type { RampState } from './state/ramp_state';

/** What every part of the screen gets. */
export interface RampScreenProps {
  readonly state: RampState;
  readonly add: (event: RampEvent) => void;
}

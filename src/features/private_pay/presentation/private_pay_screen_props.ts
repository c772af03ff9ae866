import type { PrivatePayEvent } from './private_pay_event';
import type { PrivatePayState } from './private_pay_state';

/** What each step gets. */
export interface PrivatePayScreenProps {
  readonly state: PrivatePayState;
  readonly add: (event: PrivatePayEvent) => void;
  /** Left out: there is no page to go back to. */
  readonly onLeave?: () => void;
}

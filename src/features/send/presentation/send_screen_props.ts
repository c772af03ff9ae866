import type { SendEvent } from './send_event';
import type { SendState } from './send_state';

/** What each screen of the flow gets. */
export interface SendScreenProps {
  readonly state: SendState;
  readonly add: (event: SendEvent) => void;
  /** Left out: there is no page to go back to. */
  readonly onLeave?: () => void;
}

import type { SendState } from './send_state';

/** What a handler of the send screen lends to its helpers. */
export interface SendScope {
  /** As it is now, also after a wait. */
  readonly state: SendState;
  /** Does nothing once the session has ended. */
  change(changes: Partial<SendState>): void;
}

import type { ReactNode } from 'react';
import type { ScannedRequest } from '../send_event';

/** Pays on other chains, and takes the screen over for that. Its own feature brings it along where it is offered. */
export interface SendPrivatePay {
  /** Its switch, which shows that it's off. Without an action it is disabled. */
  readonly buildSwitch: (onTap?: () => void) => ReactNode;
  readonly turnOn: () => void;
  /** Whether a typed text is all that it needs to know. */
  readonly canPay: (text: string) => boolean;
  /** Answers whether it has taken the request. */
  readonly handOver: (request: ScannedRequest, text: string) => boolean;
}

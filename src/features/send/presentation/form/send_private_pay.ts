import type { ComponentType, ReactNode } from 'react';
import type { AssetBalance } from '#/core/assets/asset_balance';
import type { ScanResult } from '#/core/payment_links/scan_result';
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

export interface SendPrivatePayHostProps {
  readonly walletId: string;
  /** Others than before: something was paid or has come in. */
  readonly balances: ReadonlyMap<string, AssetBalance>;
  /** Stands in the place of its form, under this title, until the wallet knows what it has. Null by then. */
  readonly buildSyncGate: ((title: string) => ReactNode) | null;
  readonly scan: () => Promise<ScanResult | null>;
  /** An ordinary payment takes it from there. */
  readonly onOrdinaryRequest: (request: ScannedRequest) => void;
  readonly onLeave?: () => void;
  /** The screen for ordinary payments, drawn while it's off. */
  readonly children: (privatePay: SendPrivatePay) => ReactNode;
}

export type SendPrivatePayHost = ComponentType<SendPrivatePayHostProps>;

import type { CoinType } from '#/core/coins/coin_type';
import { Value } from '#/toolkit/value';
import type { PrivatePayPayout } from './private_pay_payout';

/** Somebody who can be paid. */
export class PrivatePayTarget extends Value<{
  readonly address: string;
  readonly network: CoinType;
  /** Null: an address on Ethereum alone doesn't tell, so the user picks one. */
  readonly payout: PrivatePayPayout | null;
  /** What the request asks for, in atomic units of the payout's asset. Above zero. */
  readonly amount: bigint | null;
}> {}

export type PrivatePayRefusalReason =
  | 'notPaymentCode'
  /** An ordinary payment reaches it. */
  | 'zanoAddress'
  | 'wrongNetwork'
  | 'unsupportedToken'
  | 'trxAsked'
  | 'unsupportedNetwork'
  | 'invalidAddress'
  /** It asks for something that could not be kept. */
  | 'unsupportedRequest';

const foreign: readonly PrivatePayRefusalReason[] = [
  'wrongNetwork',
  'unsupportedToken',
  'trxAsked',
  'invalidAddress',
  'unsupportedRequest',
];

/** Why a request can't be paid. */
export class PrivatePayRefusal extends Value<{
  readonly reason: PrivatePayRefusalReason;
  /** As people know it: "Base". */
  readonly network: string | null;
  readonly token: string | null;
}> {
  /** It is for another chain than Zano: nobody but Private Pay can say what is wrong with it. */
  get isForeign(): boolean {
    return foreign.includes(this.reason);
  }
}

export type PrivatePayResolution = PrivatePayTarget | PrivatePayRefusal;

export function refused(
  reason: PrivatePayRefusalReason,
  named: { readonly network?: string | null; readonly token?: string | null } = {},
): PrivatePayRefusal {
  return new PrivatePayRefusal({ reason, network: named.network ?? null, token: named.token ?? null });
}

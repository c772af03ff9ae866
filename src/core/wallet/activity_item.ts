import { Value } from '#/toolkit/value';
import type { WalletTransfer } from './wallet_transfer';

export type ActivityKind = 'received' | 'sent' | 'swapped';

interface Row {
  readonly kind: ActivityKind;
  /** Of a swap, what came in. */
  readonly transfer: WalletTransfer;
}

interface OtherLegs {
  /** Of a swap, what went out. */
  readonly counterpart: WalletTransfer | null;
  /** The network fee, where the wallet gives it as a leg of its own. */
  readonly feeLeg: WalletTransfer | null;
}

/** A row of the activity list. */
export class ActivityItem extends Value<Row & OtherLegs> {
  constructor({ counterpart = null, feeLeg = null, ...row }: Row & Partial<OtherLegs>) {
    super({ ...row, counterpart, feeLeg });
  }
}

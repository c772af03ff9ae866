import type { Asset } from '../../assets/asset';

/**
 * What a chain says of a payment:
 * - open: it is in no block, and can still get into one
 * - landed: it is in a block, which can still be undone
 * - final: nobody undoes it any more
 * - failed: it is in a block and has cost its fee, but moved nothing
 * - void: it can't arrive any more
 */
export type PaymentFate = 'open' | 'landed' | 'final' | 'failed' | 'void';

/** For readers of stored records: those that a record can have. */
export const recordedFates = { open: true, landed: true, final: true, failed: true };

/** A payment that has left, or may have. Each chain adds what it needs to send the same bytes again. */
export interface PaymentUnderWay {
  readonly txId: string;
  /** What the user asked for, see `orderOf`. Empty: the same order again is nothing unusual. */
  readonly order: string;
  /** Milliseconds since the epoch. */
  readonly sentAt: number;
  readonly fate: keyof typeof recordedFates;
  /** The block or slot that has it. Balances of that one or a later one show it. */
  readonly landedAt: number | null;
  /** Whoever sent it was not told how it ended. */
  readonly isUnclear: boolean;
}

/**
 * How long a payment that has ended is kept. Who was left in doubt may order the same again after a weekend, and who was
 * told that it was sent may look as late.
 */
export function keptMs({ fate, isUnclear, order }: PaymentUnderWay): number {
  return (fate === 'failed' || (isUnclear && order !== '') ? 7 : 1) * 86_400_000;
}

/** What a chain says of a payment, and what its record is to keep of that. */
export type PaymentNews<Payment> = Partial<Omit<Payment, 'fate'>> & { readonly fate: PaymentFate };

interface Order {
  readonly amount: bigint;
  readonly asset: Pick<Asset, 'id'>;
  readonly destination: string;
  readonly sweep?: boolean;
}

/** What was asked for, however the address is written and however much "all" is by then. */
export function orderOf({ amount, asset, destination, sweep }: Order): string {
  const payee = destination.trim().replace(/^[a-z]+:/i, '');
  // Where both cases stand side by side, they mostly tell addresses apart.
  const isCaseless = /^0x/i.test(payee) || payee === payee.toUpperCase();
  return `${asset.id} ${isCaseless ? payee.toLowerCase() : payee} ${sweep ? 'all' : amount}`;
}

/** What was entered in dollars is another amount a minute later, so a tenth more or less is no other wish. */
export function isSameOrder(one: string, other: string): boolean {
  const [what, amount] = partsOf(one);
  const [otherWhat, otherAmount] = partsOf(other);
  const isClose = Math.abs(amount - otherAmount) <= Math.max(amount, otherAmount) / 10;
  return one !== '' && (one === other || (what === otherWhat && isClose));
}

/** The amount comes last. */
function partsOf(order: string): [what: string, amount: number] {
  const end = order.lastIndexOf(' ');
  return [order.slice(0, end), Number(order.slice(end))];
}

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

/** What a payment is for and how long it is wanted, where its payee and its amount don't tell. */
export interface PaymentTerms {
  /**
   * The key of a swap, a sale or a private payment, which is paid once. Whoever is paid for it, and however much: a second
   * payment is stopped once, and `whatBecameOf` tells about the first.
   */
  readonly paysFor?: string;
  /**
   * What is settled by that, where people can order the same anew and get another key and another payee: after a doubt they
   * are stopped once. It ends with an amount, which nobody types twice alike in dollars.
   */
  readonly bill?: string;
  /** When it ends, in milliseconds since the epoch. What the network doesn't have by then never leaves. */
  readonly until?: number;
}

/** What a screen draws of the payment for something. */
export interface PaymentStanding {
  /**
   * - unsent: none has left, or it can't arrive any more. It can be called off, or tried again.
   * - leaving: it is on its way to the network, or may be.
   * - sent: the network has it.
   */
  readonly kind: 'unsent' | 'leaving' | 'sent';
  /** Empty: not known, or there is none. One that is leaving has none before its sender is told how that ended. */
  readonly txId: string;
  /** It did leave: a block has it, where it moved nothing and cost its fee. */
  readonly hasFailedOnChain?: boolean;
}

/** A payment that has left, or may have. Each chain adds what it needs to send the same bytes again. */
export interface PaymentUnderWay {
  readonly txId: string;
  /** What the user asked for, see `orderOf`. Empty: the same order again is nothing unusual. */
  readonly order: string;
  /** Milliseconds since the epoch, as `until`. */
  readonly sentAt: number;
  /** When it ends at the latest, see `isLate`. */
  readonly until?: number;
  readonly fate: keyof typeof recordedFates;
  /** The block or slot that has it. Balances of that one or a later one show it. */
  readonly landedAt: number | null;
  /** Whoever sent it was not told how it ended. */
  readonly isUnclear: boolean;
  /** They read it just now. The disk has it as unclear until then: an app that ends meanwhile has told nobody. */
  readonly isBeingRead?: boolean;
  /** It counts as failed because nodes refused it. Some machine can have it all the same, and no row shows it until then. */
  readonly isRefused?: boolean;
  /** The one by which its sender pays the same in its place. */
  readonly replacedBy?: string;
  /** The transaction by which another device paid the same in its place, where a block has that one. */
  readonly arrivedAs?: string;
}

type PaymentTimes = Pick<PaymentUnderWay, 'isUnclear' | 'sentAt' | 'until'> &
  Partial<Pick<PaymentUnderWay, 'order'>>;

const hourMs = 3_600_000;
/** One that is late has to be missing for so long: some machines of a network hear of a payment later than others. */
export const missedMs = 60_000;
/** One address often stands for several nodes, of which some lag. */
const lagBlocks = 2;

/**
 * Nobody waits any more for what the network doesn't have. Who was told "Sent!" always does, unless it is for something that
 * has ended by then. The clock can have been ahead when it left.
 */
export function isLate(payment: PaymentTimes, now: number): boolean {
  const { sentAt, until } = payment;
  return (endsByItself(payment) && Math.abs(now - sentAt) >= hourMs) || (until !== undefined && now >= until);
}

/** When a payment becomes late by itself. Infinite: never. */
export function lateAt(payment: PaymentTimes): number {
  const { sentAt, until = Number.POSITIVE_INFINITY } = payment;
  return endsByItself(payment) ? Math.min(until, sentAt + hourMs) : until;
}

/** Most orders of others don't say when they end. Their prices are old after an hour. */
function endsByItself({ isUnclear, order = '', until }: PaymentTimes): boolean {
  return isUnclear || (until === undefined && keyIn(order) !== '');
}

/** A node at this height that misses it may just not have its block yet. That doesn't mean that the block was undone. */
export function hasJustFailed({ fate, landedAt }: PaymentUnderWay, height: number): boolean {
  return fate === 'failed' && landedAt !== null && height <= landedAt + lagBlocks;
}

/** Somebody may want to know later what became of it: who was left in doubt, or pays the same bill again. */
export function isAskedFor({ isUnclear, order }: PaymentUnderWay): boolean {
  return (isUnclear && order !== '') || keyIn(order) !== '';
}

/** How long a payment that has ended is kept. People look after a weekend, also who was told that it was sent. */
export function keptMs(payment: PaymentUnderWay): number {
  return (payment.fate === 'failed' || isAskedFor(payment) ? 7 : 1) * 86_400_000;
}

/** What a payment's record keeps of what was asked for. */
export type PaymentWish = Pick<PaymentUnderWay, 'order' | 'until'>;

/** What a chain says of a payment, and what its record is to keep of that. */
export type PaymentNews<Payment> = Partial<Omit<Payment, 'fate'>> & { readonly fate: PaymentFate };

interface Order extends PaymentTerms {
  readonly amount: bigint;
  readonly asset: Pick<Asset, 'id'>;
  readonly destination: string;
  readonly sweep?: boolean;
}

/** What was asked for, however the address is written and however much "all" is by then. */
export function orderOf({ amount, asset, destination, sweep, ...terms }: Order): string {
  const payee = destination.trim().replace(/^[a-z]+:/i, '');
  // Where both cases stand side by side, they mostly tell addresses apart.
  const isCaseless = /^0x/i.test(payee) || payee === payee.toUpperCase();
  const order = `${asset.id} ${isCaseless ? payee.toLowerCase() : payee} ${sweep ? 'all' : amount}`;
  return withTerms(order, terms);
}

export function wishOf(order: Order): PaymentWish {
  return { order: orderOf(order), until: order.until };
}

export function withTerms(order: string, { paysFor = '', bill = paysFor }: PaymentTerms): string {
  return paysFor === '' ? order : `${order} for ${bill} by ${paysFor}`;
}

/** The key of what was paid for. Empty: nothing but payee and amount tells. */
export function keyIn(order: string): string {
  return partsOf(order).key;
}

/** Who was paid, or the contract that was called. */
export function payeeIn(order: string): string {
  return partsOf(order).asked.split(' ')[1] ?? '';
}

/** Bills are told apart by themselves alone: each order can name a payee of its own. */
export function isSameOrder(one: string, other: string): boolean {
  const [first, second] = [partsOf(one), partsOf(other)];
  if (first.bill === '' || second.bill === '') {
    return one !== '' && isSameWish(first.asked, second.asked);
  }
  return first.key === second.key || (first.bill !== first.key && isSameWish(first.bill, second.bill));
}

/** The same bill, but another swap or sale: what left for that one doesn't pay for this one. */
export function isForOther(one: string, other: string): boolean {
  const keys = [keyIn(one), keyIn(other)];
  return !keys.includes('') && keys[0] !== keys[1];
}

/** Whether a payee who got so much has what was ordered. Of "all" nobody knows how much it was. */
export function isPaidBy(order: string, received: bigint): boolean {
  const { amount } = wishIn(partsOf(order).asked);
  return received > 0n && (Number.isNaN(amount) || isAbout(amount, Number(received)));
}

/** What was entered in dollars is another amount a minute later, so a tenth more or less is no other wish. */
export function isSameWish(one: string, other: string): boolean {
  const [first, second] = [wishIn(one), wishIn(other)];
  return one === other || (first.what === second.what && isAbout(first.amount, second.amount));
}

function isAbout(one: number, other: number): boolean {
  return Math.abs(one - other) <= Math.max(one, other) / 10;
}

function partsOf(order: string) {
  const [asked = '', bill = '', key = ''] = order.split(/ for | by /);
  return { asked, bill, key };
}

/** The amount comes last. */
function wishIn(text: string) {
  const end = text.lastIndexOf(' ');
  return { what: text.slice(0, end), amount: Number(text.slice(end)) };
}

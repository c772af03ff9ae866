import { addressBodyStart } from '#/core/address/address_body_start';
import type { TextRuler } from './text_ruler';

/** What a line shows of an address, in this order. `head` and `tail` are emphasised. */
export interface AddressParts {
  readonly prefix: string;
  readonly head: string;
  readonly middle: string;
  readonly tail: string;
}

/** "bitcoincash:qr2z…" → ["bitcoincash:", "qr2z…"] */
export function splitAddress(address: string): readonly [prefix: string, body: string] {
  const start = addressBodyStart(address);
  return [address.slice(0, start), address.slice(start)];
}

export function wholeBody(body: string, emphasisChars: number): AddressParts {
  const count = Math.min(emphasisChars, Math.floor(body.length / 2));
  const end = body.length - count;
  return { prefix: '', head: body.slice(0, count), middle: body.slice(count, end), tail: body.slice(end) };
}

/** The body with `kept` characters at each end, or the whole body where that is no shorter. */
export function bodyEnds(body: string, kept: number, emphasisChars: number): AddressParts {
  const { length } = body;
  if (2 * kept >= length) {
    return wholeBody(body, emphasisChars);
  }
  const count = Math.min(emphasisChars, kept);
  return {
    prefix: '',
    head: body.slice(0, count),
    middle: `${body.slice(count, kept)}…${body.slice(length - kept, length - count)}`,
    tail: body.slice(length - count),
  };
}

/** On one line; `weight` is that of `head` and `tail`. */
export function widthOfParts(
  ruler: TextRuler,
  { prefix, head, middle, tail }: AddressParts,
  weight: number | undefined,
  fontSize = ruler.fontSize,
): number {
  return ruler.widthOf(prefix + middle, { fontSize }) + ruler.widthOf(head + tail, { fontSize, weight });
}

import { addressBodyStart } from '../address/address_body_start';
import type { Contact } from './contact';

const edge = 6;

/** Beginning and end of an address, without its chain prefix: "qr6m7j…p8ekg2". */
export function truncateAddr(text: string): string {
  const body = text.slice(addressBodyStart(text));
  return body.length <= 2 * edge ? text : `${body.slice(0, edge)}…${body.slice(-edge)}`;
}

export function contactTitle({ name, alias, address }: Contact): string {
  return name || (alias ? `@${alias}` : truncateAddr(address));
}

export function contactSubtitle({ alias, address }: Contact): string {
  if (alias && address) {
    return `@${alias} (${truncateAddr(address)})`;
  }
  return alias ? `@${alias}` : truncateAddr(address);
}

/** What goes into the destination of a payment. The owner of an alias may have moved to another address. */
export function sendTargetFor({ alias, address }: Contact): string {
  return alias ? `@${alias}` : address;
}

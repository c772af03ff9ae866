import { createHash, randomBytes, timingSafeEqual } from 'node:crypto';

/** What lets a page in: a secret that is new with each start, or a ticket that is good for it once. */
export class AccessKeys {
  readonly #tickets = new Set<string>();

  constructor(readonly secret = createKey()) {}

  accepts(secret: string): boolean {
    return timingSafeEqual(digest(secret), digest(this.secret));
  }

  createTicket(): string {
    const ticket = createKey();
    this.#tickets.add(digest(ticket).toString('hex'));
    return ticket;
  }

  /** Null for a ticket that was used before or never given out. */
  exchange(ticket: string): string | null {
    return this.#tickets.delete(digest(ticket).toString('hex')) ? this.secret : null;
  }
}

function createKey(): string {
  return randomBytes(32).toString('hex');
}

function digest(text: string): Buffer {
  return createHash('sha256').update(text).digest();
}

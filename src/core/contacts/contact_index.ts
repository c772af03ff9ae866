import type { CoinType } from '../coins/coin_type';
import type { Contact } from './contact';

/** Finds contacts fast enough for each row of a long list. Of several that fit it finds the first. */
export class ContactIndex {
  readonly #found = new Map<string, Contact>();

  constructor(readonly contacts: readonly Contact[]) {
    for (const contact of contacts.toReversed()) {
      const { address, alias, coin } = contact;
      if (address) {
        this.#found.set(`:${address}`, contact).set(`${coin.name}:${address}`, contact);
      }
      if (alias) {
        this.#found.set(`@${alias}`, contact);
      }
    }
  }

  /** Without a coin: on any chain. */
  byAddress(address: string, coin?: CoinType): Contact | null {
    return this.#found.get(`${coin?.name ?? ''}:${address}`) ?? null;
  }

  byAlias(alias: string): Contact | null {
    return this.#found.get(`@${alias}`) ?? null;
  }
}

import type { MoneroWalletFull } from 'monero-ts';
import type { LibraryRequests } from './library_requests';
import { OwnOutputs } from './own_outputs';
import { readBlocks } from './read_blocks';

/** The library looks out for payments to so many addresses after the last that was used. */
export const lookahead = 200;

/**
 * The wallet's addresses. A payment to one of the last makes the library look out for more, but it does so only after all
 * blocks of its daemon's answer, and misses what those have for the new ones. So somebody has to tell it before.
 */
export class AddressRange {
  readonly #wallet: MoneroWalletFull;
  readonly #requests: LibraryRequests;
  #count = 0;
  /** Knows the keys of these addresses, and of more than the library looks out for. */
  #own: OwnOutputs | null = null;
  /** That of a payment for which the library is not ready. */
  #wanted = 0;

  constructor(wallet: MoneroWalletFull, requests: LibraryRequests) {
    this.#wallet = wallet;
    this.#requests = requests;
  }

  /** How many there are, or a few less. */
  async count(): Promise<number> {
    await this.#learn();
    return this.#count;
  }

  async accounts(): Promise<number> {
    return (await this.#requests.reading(() => this.#wallet.getAccounts())).length;
  }

  /** Whether the library finds all that these blocks have for it. If not, it may have them after `widen`. */
  covers(blocks: Uint8Array): boolean {
    const { address = 0 } = this.#own?.find(readBlocks(blocks).tests) ?? {};
    return this.reaches(address);
  }

  /** The same for a payment to the address of that number. */
  reaches(address: number): boolean {
    // The library counts them from the last that was used.
    if (address < this.#count - 1 + lookahead) {
      return true;
    }
    this.#wanted = address;
    return false;
  }

  /** False: there was no need. The library must be at rest. */
  async widen(): Promise<boolean> {
    if (this.#wanted === 0) {
      return false;
    }
    this.#own = null;
    await this.#learn();
    await this.#requests.reading(async () => {
      for (; this.#count <= this.#wanted; this.#count += 1) {
        await this.#wallet.createSubaddress(0);
      }
    });
    this.#wanted = 0;
    this.#own = null;
    await this.#learn();
    return true;
  }

  async #learn(): Promise<void> {
    if (this.#own) {
      return;
    }
    this.#count = (await this.#requests.reading(() => this.#wallet.getSubaddresses(0))).length;
    this.#own = new OwnOutputs(Buffer.from(await this.#wallet.getPrivateViewKey(), 'hex'));
    const mainKey = await this.#wallet.getPublicSpendKey();
    this.#own.watch(this.#own.spendKeys(mainKey, 0, this.#count + 2 * lookahead));
  }
}

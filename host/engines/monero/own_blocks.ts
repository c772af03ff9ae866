import type { MoneroOutputWallet, MoneroWalletFull } from 'monero-ts';
import { HttpFailure } from '#/platform/http/http_client';
import { describeError } from '../describe_error';
import type { AddressRange } from './address_range';
import { BlockFinder, type Stop } from './block_finder';
import type { DaemonAnswer, DaemonPost } from './daemon_post';
import type { LibraryRequests } from './library_requests';
import { throwWhenBroken } from './throw_when_broken';

/** Threads that fail now may do so again, and each attempt takes its time. */
const restMs = 10 * 60_000;

interface OwnBlocksParts {
  readonly wallet: MoneroWalletFull;
  readonly requests: LibraryRequests;
  readonly post: DaemonPost;
  readonly onTrouble: (trouble: string) => void;
}

interface ScanSteps {
  /** The first block that the wallet lacks. */
  nextHeight(): Promise<number>;
  /** Comes when the wallet has to make way. */
  readonly interruption: Promise<void>;
  /** Has the wallet pass over all blocks before that, and read what it is given. False: it has to make way. */
  sync(from: number): Promise<boolean>;
}

/** Leads the library's wallet from one block with something of its own to the next. */
export class OwnBlocks {
  readonly #wallet: MoneroWalletFull;
  readonly #requests: LibraryRequests;
  readonly #post: DaemonPost;
  readonly #onTrouble: (trouble: string) => void;
  readonly #addresses: AddressRange;
  #finder: BlockFinder | null = null;
  /** The stop that is looked for. */
  #coming: Promise<Stop | null> | null = null;
  #isLeading = false;
  #restsUntil = 0;

  constructor({ wallet, requests, post, onTrouble }: OwnBlocksParts, addresses: AddressRange) {
    this.#wallet = wallet;
    this.#requests = requests;
    this.#post = post;
    this.#onTrouble = onTrouble;
    this.#addresses = addresses;
  }

  /** Up to the last few blocks. What it can't do is left to a usual scan. */
  async read(steps: ScanSteps): Promise<void> {
    // The threads look for payments to account 0 alone. A file from elsewhere may have more accounts.
    if (Date.now() < this.#restsUntil || (await this.#addresses.accounts()) > 1) {
      return;
    }
    this.#isLeading = true;
    this.#requests.failure = null;
    try {
      while (await this.#readNext(steps)) {
        // On to the next.
      }
    } catch (error) {
      throwWhenBroken(error);
      this.end();
      const cause = this.#requests.failure ?? error;
      if (cause instanceof HttpFailure) {
        throw cause;
      }
      this.#restsUntil = Date.now() + restMs;
      this.#onTrouble(`reads every block of a wallet itself after ${describeError(error)}`);
    } finally {
      this.#isLeading = false;
    }
  }

  /** What the library asks on its way. Null: that is for the daemon. */
  answer(path: string, request: Uint8Array): DaemonAnswer | null {
    return this.#isLeading ? (this.#finder?.answer(path, request) ?? null) : null;
  }

  end(): void {
    void this.#finder?.end();
    this.#finder = null;
    this.#coming = null;
  }

  /** False: there are no more, or the wallet has to make way. */
  async #readNext({ nextHeight, interruption, sync }: ScanSteps): Promise<boolean> {
    const finder = await this.#finderFrom(await nextHeight());
    this.#coming ??= finder.next(await nextHeight());
    // Nobody may wait for it when the wallet makes way.
    this.#coming.catch(() => {});
    const stop = await Promise.race([this.#coming, interruption]);
    if (stop === undefined) {
      return false;
    }
    this.#coming = null;
    if (!stop) {
      this.end();
      return false;
    }
    if (!this.#addresses.reaches(stop.address)) {
      await this.#addresses.widen();
      return true;
    }
    const goesOn = await sync(stop.from);
    if (goesOn && (await this.#wallet.getHeight()) < stop.to) {
      throw new Error('The wallet did not get to its next blocks.');
    }
    if (stop.from < stop.to) {
      const heights = { minHeight: stop.from, maxHeight: stop.to - 1 };
      finder.learn(keyImagesOf(await this.#wallet.getOutputs({ txQuery: heights })));
    }
    return goesOn;
  }

  async #finderFrom(height: number): Promise<BlockFinder> {
    const addresses = await this.#addresses.count();
    if (!this.#finder?.fits(height, addresses)) {
      this.end();
      const viewKey = await this.#wallet.getPrivateViewKey();
      const publicSpendKey = await this.#wallet.getPublicSpendKey();
      this.#finder = new BlockFinder(this.#post, { viewKey, publicSpendKey, addresses }, height);
      this.#finder.learn(keyImagesOf(await this.#wallet.getOutputs()));
    }
    return this.#finder;
  }
}

/** A wallet that only watches has none. */
function keyImagesOf(outputs: readonly MoneroOutputWallet[]): string[] {
  return outputs.map((output) => output.getKeyImage()?.getHex() ?? '').filter(Boolean);
}

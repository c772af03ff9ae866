import { WalletFailure } from '#/core/error/failures';
import { fail, type Result } from '#/core/error/result';
import type { WalletSwitchController } from '#/core/lifecycle/switch/wallet_switch_controller';
import type { DeviceClock } from '#/platform/clock/device_clock';
import { token } from '#/toolkit/locator';

const soonMs = 60_000;

interface ReopenOptions {
  /** Somebody tapped "Retry". */
  readonly byUser: boolean;
}

/**
 * Opens the open wallet anew after the end of its engine, in a new session. By itself this is done once: an engine that
 * stops again soon afterwards would have it done for ever.
 */
export class ReopenWallet {
  readonly #switches: Pick<WalletSwitchController, 'reopen'>;
  readonly #clock: Pick<DeviceClock, 'elapsed'>;
  #lastEnd = Number.NEGATIVE_INFINITY;

  constructor(switches: Pick<WalletSwitchController, 'reopen'>, clock: Pick<DeviceClock, 'elapsed'>) {
    this.#switches = switches;
    this.#clock = clock;
  }

  async call(walletId: string, { byUser }: ReopenOptions): Promise<Result<void>> {
    if (!byUser && this.#clock.elapsed() - this.#lastEnd < soonMs) {
      return fail(new WalletFailure('The wallet engine keeps stopping'));
    }
    const result = await this.#switches.reopen(walletId);
    this.#lastEnd = this.#clock.elapsed();
    return result;
  }
}

export const reopenWalletToken = token<ReopenWallet>('ReopenWallet');

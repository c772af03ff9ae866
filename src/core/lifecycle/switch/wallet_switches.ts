import { withTimeLimit } from '#/toolkit/timers';
import type { Result } from '../../error/result';
import { AppLogger } from '../../utils/logger';
import type { EngineLoan } from '../lend/engine_loan';
import type { WalletServices } from '../wallet_services';
import { type SwitchRequest, switchWallet } from './switch_wallet';

/** Longer than a switch should take. */
const turnLimitMs = 75_000;

/** Opens one wallet after the other, in the order in which they were asked for. */
export class WalletSwitches {
  readonly #services: WalletServices;
  readonly #loan: EngineLoan;
  #last: Promise<unknown> = Promise.resolve();

  constructor(services: WalletServices, loan: EngineLoan) {
    this.#services = services;
    this.#loan = loan;
  }

  queue(request: SwitchRequest): Promise<Result<void>> {
    const previous = this.#last;
    const switching = this.#services.session.changeSession(async () => {
      await withTimeLimit(previous, turnLimitMs, () =>
        AppLogger.w(
          `Onboarding: the previous switch is still running after ${turnLimitMs / 1000}s; starting the switch to "${request.walletId}" anyway.`,
        ),
      );
      return switchWallet(this.#services, this.#loan, request);
    });
    this.#last = switching.catch(() => {}); // The caller gets the error.
    return switching;
  }
}

import { AppLogger } from '#/core/utils/logger';
import type { GetBalances } from '#/core/wallet_data/get_balances';
import type { GetSwapPayoutAddress } from '#/features/swap/domain/use_cases/get_swap_payout_address';
import type { GetRampConfig } from '../../../domain/use_cases/get_ramp_config';
import type { RampScope } from './ramp_scope';

export interface RampReadsParts {
  /** The money that is paid with, or paid out. */
  readonly fiat: string;
  readonly getConfig: Pick<GetRampConfig, 'call'>;
  readonly getBalances: Pick<GetBalances, 'call'>;
  readonly getPayoutAddress: Pick<GetSwapPayoutAddress, 'call'>;
}

/** What the form knows about MoonPay and the wallet. What can't be read stays as it was. */
export class RampReads {
  readonly #parts: RampReadsParts;

  constructor(parts: RampReadsParts) {
    this.#parts = parts;
  }

  async load(ramp: RampScope): Promise<void> {
    const { fiat, getConfig, getPayoutAddress } = this.#parts;
    ramp.change({ load: 'loading', loadFailure: null });
    const balances = this.readBalances(ramp); // A busy wallet keeps nobody from the form.
    const [config, address] = await Promise.all([getConfig.call(fiat), getPayoutAddress.call()]);
    if (!address.ok) {
      AppLogger.w(`Ramp: wallet address unavailable: ${address.failure.message}`);
    }
    const walletAddress = address.ok ? address.value : undefined;
    ramp.change(
      config.ok
        ? { load: 'ready', config: config.value, walletAddress }
        : { load: 'failure', loadFailure: config.failure, walletAddress },
    );
    await balances;
  }

  async readBalances(ramp: RampScope): Promise<void> {
    const balances = await this.#parts.getBalances.call();
    if (balances.ok) {
      ramp.change({ balances: balances.value });
    } else {
      AppLogger.w(`Ramp: balances unavailable: ${balances.failure.message}`);
    }
  }
}

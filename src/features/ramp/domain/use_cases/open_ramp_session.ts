/*
 * Opens a payment page session in two steps: it gets the wallet's payout address, then sends that
 * with the order's terms and a new id to the repository. If there is no address, its failure is
 * returned and no session is asked for.
 */
import type { Result } from '#/core/error/result';
import type { GetSwapPayoutAddress } from '#/features/swap/domain/use_cases/get_swap_payout_address';
import { token } from '#/toolkit/locator';
import type { RampFlow } from '../ramp_flow';
import type { RampRepository } from '../ramp_repository';
import type { RampSession } from '../ramp_session';

export interface OpenRampSessionParams {
  readonly flow: RampFlow;
  /** MoonPay's code of the asset. */
  readonly currencyCode: string;
  readonly assetId: string;
  readonly amount: string;
  readonly fiat: string;
}

/** Has MoonPay's page made for a new order of the open wallet. */
export class OpenRampSession {
  readonly #repository: Pick<RampRepository, 'openSession'>;
  readonly #getPayoutAddress: Pick<GetSwapPayoutAddress, 'call'>;
  /**
   * Passed in so that it can be replaced by a predictable one; by default it makes random UUIDs.
   */
  readonly #newId: () => string;

  constructor(
    repository: Pick<RampRepository, 'openSession'>,
    getPayoutAddress: Pick<GetSwapPayoutAddress, 'call'>,
    newId: () => string = () => crypto.randomUUID(),
  ) {
    this.#repository = repository;
    this.#getPayoutAddress = getPayoutAddress;
    this.#newId = newId;
  }

  async call(order: OpenRampSessionParams): Promise<Result<RampSession>> {
    const address = await this.#getPayoutAddress.call();
    // The id is made anew for each call, so a second try with the same terms counts as another
    // order.
    return address.ok
      ? this.#repository.openSession({
          ...order,
          walletAddress: address.value,
          externalTransactionId: this.#newId(),
        })
      : address;
  }
}

export const openRampSessionToken = token<OpenRampSession>('OpenRampSession');

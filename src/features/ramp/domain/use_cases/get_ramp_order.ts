/*
 * Looks up one order by its id and flow, once for each call. The answer goes back untouched, so
 * callers must tell a failure from a success that holds null, and do any repeating themselves.
 */
import type { Result } from '#/core/error/result';
import { token } from '#/toolkit/locator';
import type { RampFlow } from '../ramp_flow';
import type { RampOrder } from '../ramp_order';
import type { RampRepository } from '../ramp_repository';

export interface GetRampOrderParams {
  readonly orderId: string;
  readonly flow: RampFlow;
}

/** Null: MoonPay hasn't heard of it yet. */
export class GetRampOrder {
  readonly #repository: Pick<RampRepository, 'order'>;

  constructor(repository: Pick<RampRepository, 'order'>) {
    this.#repository = repository;
  }

  call({ flow, orderId }: GetRampOrderParams): Promise<Result<RampOrder | null>> {
    return this.#repository.order(orderId, flow);
  }
}

export const getRampOrderToken = token<GetRampOrder>('GetRampOrder');

import type { Result } from '#/core/error/result';
import { token } from '#/toolkit/locator';
import type { RampConfig } from './ramp_config';
import type { RampFlow } from './ramp_flow';
import type { RampOrder } from './ramp_order';
import type { RampSession } from './ramp_session';

/** An order that is to be opened at MoonPay. */
export type RampSessionRequest = Omit<RampSession, 'url' | 'returnUrl' | 'copyWith'>;

/** MoonPay, as the maker's proxy passes it on. */
export interface RampRepository {
  /** What is offered where the user is, for this money. */
  config(fiat: string): Promise<Result<RampConfig>>;
  openSession(request: RampSessionRequest): Promise<Result<RampSession>>;
  /** Null: MoonPay hasn't heard of the order yet. */
  order(orderId: string, flow: RampFlow): Promise<Result<RampOrder | null>>;
}

export const rampRepositoryToken = token<RampRepository>('RampRepository');

import type { Router } from '#/toolkit/navigation/router';
import type { RampReturn } from '../domain/ramp_return';
import type { RampSession } from '../domain/ramp_session';

/** Shows MoonPay's page for an order. It ends with what MoonPay says of it, or with null when the user closed the page. */
export function openProviderPage(router: Router, session: RampSession): Promise<RampReturn | null> {
  return router.push<RampReturn>('/moonpay', session);
}

import { Value } from '#/toolkit/value';
import type { RampFlow } from './ramp_flow';

/** MoonPay's page, made for one order. */
export class RampSession extends Value<{
  readonly flow: RampFlow;
  /** Has personal data in it, so no log line does. */
  readonly url: string;
  /** Where the page goes when the user is done there. */
  readonly returnUrl: string;
  readonly externalTransactionId: string;
  /** MoonPay's code of the asset. */
  readonly currencyCode: string;
  readonly assetId: string;
  /** Where bought coins are to arrive. */
  readonly walletAddress: string;
  /** Money for a purchase, coins for a sale. */
  readonly amount: string;
  readonly fiat: string;
}> {}

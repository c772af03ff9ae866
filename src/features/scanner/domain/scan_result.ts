import type { PaymentRequest } from '#/core/payment_links/payment_request';
import type { WcPairingUri } from '#/core/wallet_connect/wc_pairing_uri';
import { Value } from '#/toolkit/value';

type RequestFields = Pick<
  PaymentRequest,
  | 'address'
  | 'amount'
  | 'chainId'
  | 'memo'
  | 'references'
  | 'problem'
  | 'atomicAmount'
  | 'assetId'
  | 'assetTicker'
  | 'coin'
>;

/** What a scanned, typed or pasted text says. Without an address and a pairing it can't be used. */
export class ScanResult extends Value<RequestFields & { readonly pairing: WcPairingUri | null }> {}

import { Value } from '#/toolkit/value';
import type { WcPairingUri } from '../wallet_connect/wc_pairing_uri';
import type { PaymentRequest } from './payment_request';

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

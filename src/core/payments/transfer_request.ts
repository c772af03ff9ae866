import { Value } from '#/toolkit/value';
import type { Asset } from '../assets/asset';
import type { ChainSendOptions } from '../wallet/chain_send_options';
import type { PaymentTerms } from '../wallet/payments/payment_under_way';

/** What leaves the wallet. */
export class TransferRequest extends Value<{
  readonly asset: Asset;
  readonly destination: string;
  /** In atomic units of the asset. */
  readonly amount: bigint;
  /** In atomic units of the chain's own coin. Zero as long as it isn't known. */
  readonly fee: bigint;
  readonly options: ChainSendOptions;
  /** Travels with the transfer, where the chain has room for that. */
  readonly comment: string;
  /** Left out: nothing but payee and amount tells what it is for. */
  readonly terms?: PaymentTerms;
}> {}

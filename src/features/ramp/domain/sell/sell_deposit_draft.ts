import type { Asset } from '#/core/assets/asset';
import { nativeAsset } from '#/core/assets/native_asset';
import type { CoinType } from '#/core/coins/coin_type';
import type { TransferRequest } from '#/core/payments/transfer_request';
import type { PendingTransaction } from '#/core/wallet/pending_transaction';
import { Value } from '#/toolkit/value';
import type { VerifiedSellDeposit } from './verified_sell_deposit';

/** The payment that ends a sale, as the user is to confirm it. */
export class SellDepositDraft extends Value<{
  readonly coin: CoinType;
  readonly asset: Asset;
  readonly deposit: VerifiedSellDeposit;
  readonly request: TransferRequest;
  /** Null: the wallet builds it only when it is sent. */
  readonly pending: PendingTransaction | null;
}> {
  /** In atomic units of `feeAsset`. Null: not known before. */
  get fee(): bigint | null {
    return this.pending?.fee ?? null;
  }

  get feeAsset(): Asset {
    return nativeAsset(this.coin);
  }
}

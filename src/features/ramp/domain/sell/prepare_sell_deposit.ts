import type { Asset } from '#/core/assets/asset';
import type { CoinType } from '#/core/coins/coin_type';
import { ok, type Result } from '#/core/error/result';
import type { BuildTransfer } from '#/core/payments/build_transfer';
import type { Payment } from '#/core/payments/payment';
import type { SendRepository } from '#/core/payments/send_repository';
import { token } from '#/toolkit/locator';
import { SellDepositDraft } from './sell_deposit_draft';
import type { VerifiedSellDeposit } from './verified_sell_deposit';

export interface PrepareSellDepositParams {
  readonly payment: Payment;
  readonly coin: CoinType;
  readonly asset: Asset;
  readonly deposit: VerifiedSellDeposit;
  /** The key of the sale. */
  readonly paysFor: string;
  /** False once nobody waits for it: then it must not take the place of what was built since. */
  readonly isWanted: () => boolean;
}

/** Builds the payment that ends a sale, for the user to confirm. */
export class PrepareSellDeposit {
  readonly #buildTransfer: Pick<BuildTransfer, 'call'>;
  readonly #repository: Pick<SendRepository, 'supportsRatePricing' | 'feeRateEstimates' | 'buildRatePriced'>;

  constructor(
    buildTransfer: Pick<BuildTransfer, 'call'>,
    repository: Pick<SendRepository, 'supportsRatePricing' | 'feeRateEstimates' | 'buildRatePriced'>,
  ) {
    this.#buildTransfer = buildTransfer;
    this.#repository = repository;
  }

  /** Null when it was given up meanwhile. */
  async call(sale: PrepareSellDepositParams): Promise<Result<SellDepositDraft> | null> {
    const { isWanted, payment, paysFor, ...terms } = sale;
    const { address: destination, atomicAmount: amount } = sale.deposit;
    const bill = `sale ${sale.asset.id} ${amount}`; // Each sale names another address.
    const request = this.#buildTransfer.call({ ...terms, destination, amount, terms: { paysFor, bill } });
    if (!request.ok) {
      return request;
    }
    const draft = new SellDepositDraft({ ...terms, request: request.value, pending: null });
    if (!this.#repository.supportsRatePricing) {
      return ok(draft);
    }
    const rates = await this.#repository.feeRateEstimates();
    if (!isWanted()) {
      return null;
    }
    if (!rates.ok) {
      return rates;
    }
    const pricing = { feeRate: rates.value.normal };
    const built = await this.#repository.buildRatePriced(payment, request.value, pricing);
    return built?.ok ? ok(draft.copyWith({ pending: built.value })) : built;
  }
}

export const prepareSellDepositToken = token<PrepareSellDeposit>('PrepareSellDeposit');

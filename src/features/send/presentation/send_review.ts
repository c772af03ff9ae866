import { isLegacyBitcoinCashAddress } from '#/core/address/codecs/is_legacy_bitcoin_cash_address';
import { CoinType } from '#/core/coins/coin_type';
import { isGatewayZanoAddress } from '#/core/coins/zano_address';
import { ValidationFailure } from '#/core/error/failures';
import type { BuildTransfer } from '#/core/payments/build_transfer';
import { NoFeeRateFailure } from '#/core/payments/send_failures';
import type { SendRepository } from '#/core/payments/send_repository';
import { TransferRequest } from '#/core/payments/transfer_request';
import { type ChainSendOptions, NoSendOptions, ZcashSendOptions } from '#/core/wallet/chain_send_options';
import type { PendingTransaction } from '#/core/wallet/pending_transaction';
import { SendMessages } from '#/l10n/send_messages';
import type { AliasLookup } from '../domain/alias_lookup';
import { resolveSendDestination } from '../domain/resolve_send_destination';
import type { StagedOrder, StagedTransfer } from '../domain/staged_transfer';
import type { ValidateAddress } from '../domain/validate_address';
import { emptyReview, type SendAddressError } from './send_fields';
import { aliasFieldsOf } from './send_inputs';
import type { SendScope } from './send_scope';
import type { SendState } from './send_state';

interface SendReviewParts {
  readonly aliases: Pick<AliasLookup, 'findAgain'>;
  readonly staged: StagedTransfer;
  readonly repository: Pick<SendRepository, 'feeRateEstimates'>;
  readonly validateAddress: Pick<ValidateAddress, 'call'>;
  readonly buildTransfer: Pick<BuildTransfer, 'call'>;
}

/** The way from the form to what is about to leave, and back. */
export class SendReview {
  readonly #parts: SendReviewParts;

  constructor(parts: SendReviewParts) {
    this.#parts = parts;
  }

  /** An edit on the way calls it off: the user would be shown what they no longer mean. */
  async prepare(send: SendScope): Promise<void> {
    const { state } = send;
    if (state.status !== 'form') {
      return;
    }
    const { parsedAmount: amount } = state;
    const amountError = state.validateAmount();
    if (amountError || amount === null) {
      send.change({ amountError });
      return;
    }
    if (resolveSendDestination(state) === null) {
      send.change({ aliasStatus: 'invalid', aliasMessage: SendMessages.aliasUnresolved });
      return;
    }
    send.change({ status: 'validating', failure: null, amountError: null, addressError: null });
    const result = await this.#prepare(send, amount);
    if (result) {
      send.change({ status: 'form', ...result });
    }
  }

  /** The review again, with a transfer that may spend other funds. */
  async replan(send: SendScope, includeTransparentFunds: boolean): Promise<void> {
    const { state } = send;
    const { order } = this.#parts.staged;
    if (
      includeTransparentFunds === state.includeTransparentFunds ||
      (state.status !== 'review' && state.status !== 'form')
    ) {
      return;
    }
    send.change({ includeTransparentFunds });
    if (state.status === 'form' || !order) {
      return;
    }
    // The row that tells the pools stays where it is until there is news.
    const { request: shown, sourcePools } = state;
    send.change({ ...emptyReview, request: shown, sourcePools, failure: null, replanning: true });
    const request = order.request.copyWith({ options: stagedOptions(send.state, order.request.destination) });
    const result = await this.#stage(send, { ...order, request });
    if (result) {
      const isRefused = result.status !== 'review';
      send.change({
        // Only the review has the switch, so a form that can't get there again keeps what the last one was built with.
        ...(isRefused && {
          ...emptyReview,
          status: 'form',
          includeTransparentFunds: spendsTransparentFunds(state.request),
        }),
        replanning: false,
        ...result,
      });
    }
  }

  /** Gives whether the user was there. */
  leave(send: SendScope): boolean {
    if (send.state.status !== 'review') {
      return false;
    }
    this.#parts.staged.restart();
    send.change({ ...emptyReview, status: 'form', failure: null });
    return true;
  }

  /** Null when it was called off. */
  async #prepare(send: SendScope, amount: bigint): Promise<Partial<SendState> | null> {
    const { aliases, buildTransfer, staged, validateAddress } = this.#parts;
    const isWanted = staged.restart();
    const { resolvedAliasName: alias } = send.state;
    if (alias !== null) {
      const owner = await aliases.findAgain(alias);
      if (!isWanted()) {
        return null;
      }
      send.change(aliasFieldsOf(alias, owner));
    }
    const destination = resolveSendDestination(send.state);
    if (destination === null) {
      return {};
    }
    const addressError = refusalOf(destination, send.state.coin);
    if (addressError) {
      return { addressError };
    }
    const validity = await validateAddress.call({ address: destination });
    if (!isWanted()) {
      return null;
    }
    if (!validity.ok && !(validity.failure instanceof ValidationFailure)) {
      return { failure: validity.failure };
    }
    if (!validity.ok || !validity.value) {
      return { addressError: 'invalid' };
    }
    const { asset, coin, sendsAll: sweep, usesStagedBuild } = send.state;
    if (!usesStagedBuild) {
      const transfer = buildTransfer.call({ coin, asset, destination, amount });
      return transfer.ok ? { status: 'review', request: transfer.value } : { failure: transfer.failure };
    }
    const feeRate = await this.#feeRate(send);
    if (!isWanted()) {
      return null;
    }
    if (feeRate === null) {
      return { failure: new NoFeeRateFailure() };
    }
    const options = stagedOptions(send.state, destination);
    const request = new TransferRequest({ asset, destination, amount, fee: 0n, options, comment: '' });
    return this.#stage(send, { request, pricing: { feeRate, sweep } });
  }

  async #stage(send: SendScope, order: StagedOrder): Promise<Partial<SendState> | null> {
    const transaction = await this.#parts.staged.build(order, send.state.onChainComment);
    if (!transaction) {
      return null;
    }
    return transaction.ok
      ? { status: 'review', ...reviewOf(order, transaction.value) }
      : { failure: transaction.failure };
  }

  async #feeRate(send: SendScope): Promise<number | null> {
    if (!send.state.usesSelectedRate) {
      return 0;
    }
    if (!send.state.feeRates) {
      const estimates = await this.#parts.repository.feeRateEstimates();
      if (estimates.ok) {
        send.change({ feeRates: estimates.value });
      }
    }
    return send.state.selectedFeeRate;
  }
}

/** All that the review tells of a transfer. */
export function reviewOf({ request }: StagedOrder, transaction: PendingTransaction): Partial<SendState> {
  const { amount, fee, feeCeiling, prerequisite, sendTerms, sourcePools } = transaction;
  return {
    request: request.copyWith({ amount, fee }),
    feeCeilingAtomic: feeCeiling,
    prerequisite,
    sendTerms,
    sourcePools,
  };
}

/** What no wallet has to be asked for. */
function refusalOf(address: string, coin: CoinType): SendAddressError | null {
  if (address === '') {
    return 'empty';
  }
  if (coin === CoinType.zano && isGatewayZanoAddress(address)) {
    return 'gatewayDisabled';
  }
  return coin === CoinType.bitcoinCash && isLegacyBitcoinCashAddress(address) ? 'legacyAddress' : null;
}

function stagedOptions(state: SendState, destination: string): ChainSendOptions {
  const { includeTransparentFunds, offersTransparentFunds, payRequest } = state;
  if (offersTransparentFunds) {
    return new ZcashSendOptions({ includeTransparentFunds });
  }
  return payRequest?.address === destination ? payRequest.options : NoSendOptions.instance;
}

function spendsTransparentFunds(request: TransferRequest | null): boolean {
  return request?.options instanceof ZcashSendOptions && request.options.includeTransparentFunds;
}

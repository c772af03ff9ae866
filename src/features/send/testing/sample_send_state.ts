/*
 * Makes sample states of the send screen for a given coin: the filled-in form, its review and the
 * sent payment. Each is made from the one before with copyWith, so a change to the form's values
 * carries through to the later two. Balances, enabled assets, sync status and prices are taken
 * from the home screen's sample.
 */
import { chainCapabilities } from '#/config/chain_capabilities';
import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { ZanoProtocol } from '#/core/money/coin_protocol';
import { networkFeeModel } from '#/core/money/network_fee_model';
import { TransferRequest } from '#/core/payments/transfer_request';
import { settlementOf } from '#/core/sync/settlement_of';
import { NoSendOptions } from '#/core/wallet/chain_send_options';
import { FeeRateEstimates } from '#/core/wallet/fee_rate_estimates';
import { SendTerms } from '#/core/wallet/send_terms';
import { units } from '#/features/history/testing/sample_activity';
import { sampleHomeState } from '#/features/home/testing/sample_home_state';
import { SendState } from '../presentation/send_state';

/** A filled-in form of a synced wallet. For anything else: `sampleSendForm(coin).copyWith({ … })`. */
export function sampleSendForm(coin: CoinType): SendState {
  const { balances, enabledAssetIds, syncStatus, usdPrices } = sampleHomeState(coin);
  const asset = nativeAsset(coin);
  // The initial state has to exist first, because usesSelectedRate is asked of it below. A coin
  // without a selected rate gets null for feeRates.
  const form = SendState.initial({
    asset,
    coin,
    syncStatus,
    amountDenomination: 'crypto',
    hasSyncedOnce: true,
  });
  return form.copyWith({
    balances,
    enabledAssetIds,
    usdPrices,
    status: 'form',
    usdPricesLoaded: true,
    feeRates: form.usesSelectedRate ? new FeeRateEstimates({ slow: 1.2, normal: 4, fast: 12.4 }) : null,
    amountInput: '1234.5678',
    destination: sampleAddresses[coin.name],
  });
}

/** The review of the same, with all that the chain can have to tell. */
export function sampleSendReview(coin: CoinType): SendState {
  const form = sampleSendForm(coin);
  const { amountInput, asset, destination } = form;
  const native = nativeAsset(coin);
  const isFixed = networkFeeModel(coin) === 'fixedNative';
  // The amount is worked out from the form's own input, so form and review agree. The fee is in
  // units of the native asset, the amount in units of the asset sent.
  const request = new TransferRequest({
    asset,
    destination,
    comment: '',
    options: NoSendOptions.instance,
    amount: units(asset, Number(amountInput)),
    fee: isFixed ? ZanoProtocol.feeAtomic : units(native, 0.00042),
  });
  // Spreading false adds no key, so a coin that lacks a feature keeps the form's value there. For
  // recipientGets the multiplication comes before the bigint division, which drops the remainder:
  // of 1234.5678 the recipient gets 1222.222122.
  return form.copyWith({
    status: 'review',
    request,
    ...(coin === CoinType.tron && { feeCeilingAtomic: units(native, 27.5) }),
    ...(chainCapabilities[coin.name].shieldedPools && {
      sourcePools: ['orchard', 'transparent'],
      includeTransparentFunds: true,
      memo: 'Invoice 42, for the boat',
    }),
    ...(coin === CoinType.solana && {
      sendTerms: new SendTerms({
        accountSetup: 2_039_280n,
        memo: 'Order 1234567890 at the corner shop',
        recipientGets: (request.amount * 99n) / 100n,
      }),
    }),
  });
}

/** The same on its way: half of its confirmations are there. */
export function sampleSent(coin: CoinType, now = new Date()): SendState {
  // Half is rounded down, so a finalAt of 15 gives 7 and one of 1 gives 0. The hash is filled up
  // to 64 characters.
  return sampleSendReview(coin).copyWith({
    status: 'success',
    txHash: 'c0ffee'.padEnd(64, '0123456789abcdef'),
    sentAt: now,
    confirmations: Math.floor(settlementOf(coin).finalAt / 2),
    confirmationsSampledAt: now,
  });
}

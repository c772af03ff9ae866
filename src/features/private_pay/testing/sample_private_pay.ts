/*
 * Builds ready-made states without running a bloc: first a payment that is filled in and quoted,
 * then the same payment after the money has left. The second takes the first as its input, so cost
 * and amount agree between the two.
 */
import { CoinType } from '#/core/coins/coin_type';
import { sampleAddresses } from '#/core/contacts/testing/sample_contacts';
import { ProviderOrder } from '#/features/swap/domain/orders/provider_order';
import { bridgeProviderId } from '#/features/swap/domain/swap_provider';
import { PrivatePayPayout } from '../domain/private_pay_payout';
import { PrivatePayQuote } from '../domain/private_pay_quote';
import { PrivatePayTarget } from '../domain/private_pay_resolution';
import { PrivatePayState } from '../presentation/private_pay_state';

const addresses: Readonly<Record<string, string>> = {
  ...sampleAddresses,
  monero: '4AkzRFomd9GXQ2XafMgimVRNHdYiEjZmW1YX812RZzF6X28xSg255VSMLABKAjEyx3MrzBRiTBUW99ro31X6b8yMLJg876r',
};

/** Somebody is to be paid, and the wallet has enough for it. */
export function samplePrivatePay(key: string, amountInput: string, cost = 250_100n): PrivatePayState {
  // An unknown key gives no payout: the network falls back to Ethereum, and with no amount there
  // is no quote either. The cost is not derived from the amount; its default of 250,100 is 25.01
  // tdUSD, so pass another for other amounts.
  const payout = PrivatePayPayout.byKey(key);
  const network = payout?.network ?? CoinType.ethereum;
  const address = addresses[network.name] ?? '';
  const amount = payout?.amountFromDecimal(amountInput) ?? null;
  return PrivatePayState.initial.copyWith({
    recipientInput: address,
    resolution: new PrivatePayTarget({
      address,
      network,
      payout: network === CoinType.ethereum ? null : payout,
      amount: null,
    }),
    payout,
    amountInput,
    tdusdBalance: 12_345_678_900n,
    zanoBalance: 10n ** 12n,
    quote: amount === null ? null : new PrivatePayQuote({ amount, cost, etaMinutes: 5 }),
  });
}

/** The same, once the money has left. */
export function samplePaid(
  state: PrivatePayState,
  order: Partial<ConstructorParameters<typeof ProviderOrder>[0]> = {},
): PrivatePayState {
  // The paid cost is copied from the quote and is null without one. Order fields given by the
  // caller replace the defaults, for instance a status other than confirming.
  return state.copyWith({
    step: 'status',
    paidCost: state.quote?.cost ?? null,
    deposit: { kind: 'sent', txId: 'ab'.repeat(32) },
    order: new ProviderOrder({
      provider: bridgeProviderId,
      id: '0123456789abcdef|1767225600000',
      status: 'confirming',
      amountTo: state.amount,
      ...order,
    }),
  });
}

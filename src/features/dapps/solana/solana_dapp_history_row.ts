import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { orderOf } from '#/core/wallet/payments/payment_under_way';
import type { SolanaDappReview } from '#/core/wallet/solana/dapp/solana_dapp_sends';
import type { SolanaTransactionReview } from './review/solana_transaction_review';

const sol = nativeAsset(CoinType.solana);

/** What the activity shows until the history has the transaction. */
export function solanaDappHistoryRow(review: SolanaTransactionReview): SolanaDappReview {
  const { accountSetup, fee, receives, sends } = review;
  const lost = sends.filter(
    ({ amount, mint }) => !receives.some((received) => received.mint === mint && received.amount >= amount),
  );
  // SOL comes first.
  const sent = [...lost, ...sends].find(({ asset, mint }) => mint === null || asset !== null);
  return {
    amount: sent?.amount ?? 0n,
    assetId: sent?.asset?.id ?? sol.id,
    fee: fee ?? 0n,
    setup: accountSetup,
    order: paymentIn(review),
  };
}

/** What only pays somebody is the same order as a payment that the user makes without any page. Empty for all others. */
function paymentIn({ payees: [payee, ...others], receives, taken }: SolanaTransactionReview): string {
  const asset = payee?.mint === null ? sol : payee?.asset;
  return payee && asset && [...others, ...receives, ...taken].length === 0
    ? orderOf({ amount: payee.amount, asset, destination: payee.address })
    : '';
}

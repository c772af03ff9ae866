import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import type { SolanaDappReview } from '#/core/wallet/solana/dapp/solana_dapp_sends';
import type { SolanaTransactionReview } from './review/solana_transaction_review';

/** What the activity shows until the history has the transaction. */
export function solanaDappHistoryRow({
  accountSetup,
  fee,
  receives,
  sends,
}: SolanaTransactionReview): SolanaDappReview {
  const lost = sends.filter(
    ({ amount, mint }) => !receives.some((received) => received.mint === mint && received.amount >= amount),
  );
  // SOL comes first.
  const sent = [...lost, ...sends].find(({ asset, mint }) => mint === null || asset !== null);
  return {
    amount: sent?.amount ?? 0n,
    assetId: sent?.asset?.id ?? nativeAsset(CoinType.solana).id,
    fee: fee ?? 0n,
    setup: accountSetup,
  };
}

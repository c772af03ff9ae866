import { SendMessages } from '#/l10n/send_messages';
import { sl } from '#/toolkit/locator';
import { VerifiedAssets } from '../assets/verified_assets';
import { CuratedSwapAssets } from '../swaps/curated_swap_assets';
import { initSwapHistory } from '../swaps/init_swap_history';
import { swapHistoryStoreToken } from '../swaps/swap_history_store';
import type { WalletTransfer } from '../wallet/wallet_transfer';
import { privatePayAmountText, privatePayNetworkName, privatePayNoteText } from './private_pay_texts';

/** What a private payment has delivered, in words. Null while that isn't known. */
export interface PrivatePayActivity {
  /** "25 USDT on TRON" */
  readonly detail: string | null;
  /** The note that such a payment leaves on its transaction. */
  readonly note: string | null;
}

/** The private payment that the transfer has paid for. */
export function privatePayActivityFor({
  assetId,
  incoming,
  txId,
}: Pick<WalletTransfer, 'assetId' | 'incoming' | 'txId'>): PrivatePayActivity | null {
  if (incoming || assetId !== VerifiedAssets.tdUsd.id) {
    return null;
  }
  sl.registerOnce(initSwapHistory);
  const entry = sl.get(swapHistoryStoreToken).forDeposit(txId);
  if (entry?.kind !== 'privatePay') {
    return null;
  }
  const asset = CuratedSwapAssets.byKey(entry.toKey);
  const { amountTo } = entry;
  if (!asset || amountTo === null) {
    return { detail: null, note: null };
  }
  return {
    detail: SendMessages.sendNetworkBadge(
      privatePayAmountText(asset, amountTo),
      privatePayNetworkName(asset),
    ),
    note: privatePayNoteText(asset, amountTo),
  };
}

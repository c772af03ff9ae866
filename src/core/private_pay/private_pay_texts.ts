import { HistoryMessages } from '#/l10n/history_messages';
import { CoinType } from '../coins/coin_type';
import { amountText } from '../money/amount_text';
import type { SwapAsset } from '../swaps/swap_asset';

/** The chain on which the asset is paid out. */
export function privatePayNetworkName({ network, networkLabel }: SwapAsset): string {
  return CoinType.values.find(({ ticker }) => ticker === network)?.displayName ?? networkLabel;
}

/** To the last digit: "1,234.5 USDT". */
export function privatePayAmountText({ decimals, displayTicker }: SwapAsset, amount: bigint): string {
  return amountText(amount, { decimals, ticker: displayTicker }, { displayDecimals: decimals });
}

/** The note that a payment leaves on its transaction: "Private Pay: 25 USDT on TRON". */
export function privatePayNoteText(asset: SwapAsset, amount: bigint): string {
  return HistoryMessages.privatePayNote(privatePayAmountText(asset, amount), privatePayNetworkName(asset));
}

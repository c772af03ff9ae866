/*
 * Gives each kind of transaction intent its title; the Record type makes a kind without one fail
 * to compile.
 */
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import type { EthTxIntent } from '../../../ethereum/decode_eth_calldata';

export const ethTransactionTitles: Readonly<Record<EthTxIntent['kind'], string>> = {
  nativeTransfer: AccountDappMessages.confirmSend,
  tokenTransfer: AccountDappMessages.confirmSend,
  tokenApprove: AccountDappMessages.approveSpending,
  contractCall: AccountDappMessages.confirmTransaction,
};

/*
 * Gives each kind of Tron intent its sheet title. The record type makes the compiler demand an
 * entry when a kind is added.
 */
import { AccountDappMessages } from '#/l10n/account_dapp_messages';
import type { TronTxIntent } from '../../../tron/tron_tx_intent';

export const tronTransactionTitles: Readonly<Record<TronTxIntent['kind'], string>> = {
  trxTransfer: AccountDappMessages.confirmSend,
  trc10Transfer: AccountDappMessages.confirmSend,
  tokenTransfer: AccountDappMessages.confirmSend,
  tokenApprove: AccountDappMessages.approveSpending,
  contractCall: AccountDappMessages.confirmTransaction,
};

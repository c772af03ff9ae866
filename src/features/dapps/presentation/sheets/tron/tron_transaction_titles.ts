import { ProviderMessages } from '#/l10n/provider_messages';
import type { TronTxIntent } from '../../../tron/tron_tx_intent';

export const tronTransactionTitles: Readonly<Record<TronTxIntent['kind'], string>> = {
  trxTransfer: ProviderMessages.confirmSend,
  trc10Transfer: ProviderMessages.confirmSend,
  tokenTransfer: ProviderMessages.confirmSend,
  tokenApprove: ProviderMessages.approveSpending,
  contractCall: ProviderMessages.confirmTransaction,
};

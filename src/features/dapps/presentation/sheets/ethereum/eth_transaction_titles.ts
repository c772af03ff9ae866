import { ProviderMessages } from '#/l10n/provider_messages';
import type { EthTxIntent } from '../../../ethereum/decode_eth_calldata';

export const ethTransactionTitles: Readonly<Record<EthTxIntent['kind'], string>> = {
  nativeTransfer: ProviderMessages.confirmSend,
  tokenTransfer: ProviderMessages.confirmSend,
  tokenApprove: ProviderMessages.approveSpending,
  contractCall: ProviderMessages.confirmTransaction,
};

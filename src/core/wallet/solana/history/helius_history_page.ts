import { isJsonObject } from '../../../utils/json_object';
import { type SolanaRpc, SolanaTransportException } from '../rpc/solana_rpc';
import { parseSolanaTransaction } from './parse_solana_transaction';
import { type SolanaHistoryPage, transactionDetails } from './rpc_history_page';

const pageSize = 25;

/** The service has one history for a wallet and its token accounts together. */
export async function heliusHistoryPage(
  service: Pick<SolanaRpc, 'request'>,
  address: string,
  paginationToken: string | null,
): Promise<SolanaHistoryPage> {
  const answer = await service.request('getTransactionsForAddress', [
    address,
    {
      ...transactionDetails,
      transactionDetails: 'full',
      sortOrder: 'desc',
      limit: pageSize,
      filters: { tokenAccounts: 'balanceChanged' },
      ...(paginationToken !== null && { paginationToken }),
    },
  ]);
  if (!isJsonObject(answer)) {
    throw new SolanaTransportException('Helius history answered no page');
  }
  const { data, paginationToken: next } = answer;
  return {
    rows: (Array.isArray(data) ? data : []).flatMap((entry) => parseSolanaTransaction(entry, address) ?? []),
    next: typeof next === 'string' ? next : null,
  };
}

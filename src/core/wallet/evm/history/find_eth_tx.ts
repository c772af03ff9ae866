import { EthHistoryUnavailableException } from './eth_history_unavailable_exception';
import type { EthTxRecord } from './eth_records';
import type { EtherscanHistorySource } from './etherscan_history_source';

const mostPages = 20;
/** By so much the device's clock may be wrong. */
const dayMs = 86_400_000;

interface SoughtTx {
  readonly txId: string;
  /** Milliseconds since the epoch. */
  readonly sentAt: number;
}

/** Null: the account has made no such transaction. Throws when nobody can tell. */
export async function findEthTx(
  source: Pick<EtherscanHistorySource, 'nativeTxs'>,
  address: string,
  { sentAt, txId }: SoughtTx,
): Promise<EthTxRecord | null> {
  for (let page = 1; page <= mostPages; page += 1) {
    const { isFull, records } = await source.nativeTxs(address, page);
    const found = records.find(({ hash }) => hash.toLowerCase() === txId);
    const isBefore = records.some(({ timestamp }) => timestamp.getTime() < sentAt - dayMs);
    if (found || isBefore || !isFull) {
      return found ?? null;
    }
  }
  throw new EthHistoryUnavailableException(`${txId} may lie further back`);
}

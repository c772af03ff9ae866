/*
 * Collects transfers for one page of history, ten engine entries at a time. The wallet's status is
 * read first, as confirmations are counted from its heights; then each reply is parsed, logged and
 * added. Offsets count the engine's entries, not the transfers given out: one entry can yield
 * several transfers or, as hidden dust, none.
 */
import { isJsonObject, type JsonObject } from '../../utils/json_object';
import { AppLogger } from '../../utils/logger';
import type { TransfersPage } from '../wallet_capabilities';
import type { WalletTransfer } from '../wallet_transfer';
import { readEngineStatus } from './engine_status';
import { parseRecentTransfers } from './parse_recent_transfers';
import type { WalletWorker } from './wallet_worker';
import type { ZanoRecentTxsFetcher } from './zano_recent_txs_fetcher';

const pageSize = 10;

interface PageRequest {
  readonly offset: number;
  readonly hidesDust: () => boolean;
}

/**
 * Reads on while what it has read, hidden dust left out, doesn't fill a page. The page that fills it is given whole, so
 * there can be more than ten transfers.
 */
export async function readTransfersPage(
  worker: WalletWorker,
  fetcher: ZanoRecentTxsFetcher,
  { offset, hidesDust }: PageRequest,
): Promise<TransfersPage> {
  const { daemonHeight, walletHeight } = readEngineStatus(await worker.getWalletStatus());
  // While no daemon answers, what was confirmed long ago stays so.
  const tip = Math.max(daemonHeight, walletHeight);
  // Asked once, so that all entries read in this call are judged by the same setting.
  const hideDust = hidesDust();
  const transfers: WalletTransfer[] = [];
  // Moves on by ten entries however many were hidden: if entries 20 to 29 leave three transfers,
  // reading goes on at 30.
  for (let from = offset; ; from += pageSize) {
    const reply = await fetcher.fetchPage(worker, { count: pageSize, offset: from });
    const page = parseRecentTransfers(reply, { tip, hideDust });
    logPage(reply, page, hideDust);
    transfers.push(...page);
    // A full reply is taken to mean that more follow. When the history ends right there, the next
    // read comes back short and settles it. A reply without a list ends the reading too.
    const hasOlder = Array.isArray(reply.transfers) && reply.transfers.length >= pageSize;
    if (transfers.length >= pageSize || !hasOlder) {
      return { transfers, hasOlder };
    }
  }
}

function logPage(reply: JsonObject, page: readonly WalletTransfer[], hideDust: boolean): void {
  const incoming = page.filter((transfer) => transfer.incoming).length;
  const unnamed = page.filter(({ txId }) => txId === '').length;
  AppLogger.d(
    `Zano recent txs: ${describe(reply)} → parsed ${page.length} (incoming=${incoming}, emptyId=${unnamed}, dust ${hideDust ? 'hidden' : 'shown'})`,
  );
}

/**
 * Names the members of the first entry and its first subtransfer without their values, and looks
 * at no other entries.
 */
function describe({ transfers, ...reply }: JsonObject): string {
  if (!Array.isArray(transfers)) {
    const { total_transfers: total, last_item_index: last } = reply;
    return `no transfers array (got ${typeof transfers}), keys=[${Object.keys(reply)}], total_transfers=${total}, last_item_index=${last}`;
  }
  const first: unknown = transfers[0];
  const { subtransfers } = isJsonObject(first) ? first : {};
  const subtransfer: unknown = Array.isArray(subtransfers) ? subtransfers[0] : null;
  return `${transfers.length} entries, keys=[${keysOf(first)}], subtransfer keys=[${keysOf(subtransfer)}]`;
}

function keysOf(value: unknown): readonly string[] {
  return isJsonObject(value) ? Object.keys(value) : [];
}

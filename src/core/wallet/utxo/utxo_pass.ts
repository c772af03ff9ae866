import { AppLogger } from '../../utils/logger';
import type { PaymentsUnderWay } from '../payments/payments_under_way';
import type { SyncStatusSource } from '../sync/sync_status_source';
import { ConnectingSyncStatus, ScanningSyncStatus, SyncedSyncStatus, type SyncStatus } from '../sync_status';
import { fetchTransactions } from './fetch_transactions';
import { scanHistories } from './scan_histories';
import type { ServerLink } from './server_link';
import type { UtxoAccount } from './utxo_account';
import type { UtxoNetwork } from './utxo_network';
import type { UtxoServer } from './utxo_server';
import { UtxoServerException } from './utxo_server_errors';
import type { PendingSend } from './utxo_state';

/** Servers hear of a block a little later than others, or of one that another soon replaces. */
const mostBlocksBehind = 2;
/** Enough to be led to another server. */
const mostDoubts = 3;
/** In seconds. The chain hardly ever goes so long without a block. */
const longestLull = 7_200;

interface UtxoPassParts {
  readonly network: UtxoNetwork;
  readonly link: ServerLink;
  readonly statuses: SyncStatusSource;
  /** Null while the wallet is not open. */
  readonly account: () => UtxoAccount | null;
  readonly payments: Pick<PaymentsUnderWay<PendingSend>, 'follow'>;
  /** What else the wallet wants to know of a server that is of its chain. */
  readonly greet: (server: UtxoServer) => Promise<void>;
}

/** One look at the chain: what happened to the wallet's addresses since the last one. */
export class UtxoPass {
  readonly #parts: UtxoPassParts;
  #isForced = false;
  #doubts = 0;
  /** The same for servers that have forgotten old payments. */
  #losses = 0;

  constructor(parts: UtxoPassParts) {
    this.#parts = parts;
  }

  /** The next pass that gets to its end reads all histories anew. */
  force(): void {
    this.#isForced = true;
  }

  async run(isCurrent: () => boolean): Promise<SyncStatus | null> {
    const account = this.#parts.account();
    if (!account) {
      return null;
    }
    const isForced = this.#isForced;
    this.#isForced = false;
    let status: SyncStatus | null = null;
    try {
      while (status === null && isCurrent()) {
        // Anew when the state turned out to be wrong meanwhile, and another took its place.
        status = await this.#look(account, isForced, isCurrent);
      }
    } finally {
      this.#isForced ||= isForced && status === null;
      this.#endFirstScan(status !== null || !isCurrent());
    }
    return status;
  }

  /** Null: what it saw is worth nothing any more. */
  async #look(account: UtxoAccount, isForced: boolean, isCurrent: () => boolean): Promise<SyncStatus | null> {
    const { greet, link, network, payments } = this.#parts;
    const { scripts, state } = account;
    const isOutdated = () => !isCurrent() || account.state !== state;
    const { server } = link;
    await server.verifyChain();
    await greet(server);
    const tipHeight = await server.tipHeight();
    await this.#doubtOldNews(account, server, tipHeight);
    if (!account.isScanned && !isOutdated()) {
      // It can take minutes, and the server answers all the while.
      this.#parts.statuses.emit(new ScanningSyncStatus(0, true));
    }
    const onLoss = (address: string) => this.#doubtLoss(address);
    await scanHistories({ network, server, state, scripts, isForced, onLoss });
    this.#losses = 0;
    await fetchTransactions(server, state, account.now);
    if (state.hasNews) {
      await server.verifyChain(); // It may have begun anew meanwhile, as a server of another chain.
    }
    if (isOutdated()) {
      return null;
    }
    const hasChanged = state.hasNews;
    const hasMoved = state.tipHeight !== tipHeight;
    const hasGrown = state.tipHeight < tipHeight;
    state.tipHeight = tipHeight;
    if (hasChanged || (hasMoved && !hasGrown) || state.pendingSends.size > 0 || !account.isScanned) {
      await account.takeScan();
    } else if (hasGrown) {
      await account.takeBlocks();
    }
    await payments.follow();
    if (isOutdated()) {
      return null;
    }
    AppLogger.i(
      `${network.coin.displayName} sync: tip=${tipHeight} node=${server.address} changed=${hasChanged}`,
    );
    return hasChanged || hasMoved ? SyncedSyncStatus.withNews : SyncedSyncStatus.instance;
  }

  /** One that broke off shows as the search for a server that it leads to. */
  #endFirstScan(hasEnded: boolean): void {
    const { statuses } = this.#parts;
    if (!hasEnded && statuses.current instanceof ScanningSyncStatus) {
      statuses.emit(ConnectingSyncStatus.instance);
    }
  }

  /** One whose index is incomplete tells of an empty wallet. */
  #doubtLoss(address: string): void {
    if (this.#losses < mostDoubts) {
      this.#losses += 1;
      throw new UtxoServerException(this.#parts.network.coin, `it has forgotten payments of ${address}`);
    }
  }

  /** Payments would seem to vanish. When several passes say the same, it was the earlier server that was wrong. */
  async #doubtOldNews(account: UtxoAccount, server: UtxoServer, tipHeight: number): Promise<void> {
    const blocksBehind = account.state.tipHeight - tipHeight;
    if (blocksBehind <= mostBlocksBehind || (await isNewest(account, server, tipHeight))) {
      this.#doubts = 0;
    } else if (this.#doubts < mostDoubts) {
      this.#doubts += 1;
      throw new UtxoServerException(
        this.#parts.network.coin,
        `${blocksBehind} blocks behind what the wallet has seen`,
      );
    }
  }
}

/**
 * Whether the chain ends there, and an earlier server has made up blocks: the last one was found just now, and no payment
 * of the wallet lies behind it.
 */
async function isNewest(
  { now, state }: UtxoAccount,
  server: UtxoServer,
  tipHeight: number,
): Promise<boolean> {
  const hidesPayment = [...state.histories.values()].flat().some(({ height }) => height > tipHeight);
  if (hidesPayment) {
    return false;
  }
  const times = await server.blockTimes([tipHeight]);
  return now - (times.get(tipHeight) ?? 0) <= longestLull;
}

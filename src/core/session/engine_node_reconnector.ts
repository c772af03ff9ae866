/*
 * Moves the open wallet to another node when that is possible now, and otherwise only logs why the
 * choice has to wait for the next open. The session is asked for its wallet on each call; after
 * the checks the wallet connects and starts its sync, with a limit on how long the caller waits.
 * True means that both steps ended in time.
 */
import { withTimeLimit } from '#/toolkit/timers';
import { CoinType } from '../coins/coin_type';
import type { DaemonNode } from '../nodes/daemon_node';
import type { NodeReconnector, ReconnectOptions } from '../nodes/node_reconnector';
import { AppLogger } from '../utils/logger';
import type { LifecycleWallet } from '../wallet/lifecycle_wallet';
import { Node } from '../wallet/node';
import type { WalletSessionManager } from './wallet_session_manager';

export class EngineNodeReconnector implements NodeReconnector {
  readonly #session: WalletSessionManager;
  readonly #limitMs: number;

  constructor(session: WalletSessionManager, limitMs = 10_000) {
    this.#session = session;
    this.#limitMs = limitMs;
  }

  async reconnect(node: DaemonNode, { userInitiated = false }: ReconnectOptions = {}): Promise<boolean> {
    const { wallet } = this.#session;
    const { coin, address, url } = node;
    if (!wallet) {
      AppLogger.i(`Node switch to ${address} recorded; no open wallet to repoint (applies on next open).`);
      return false;
    }
    if (wallet.coin !== coin) {
      AppLogger.i(
        `Node switch to ${address} (${coin.name}) recorded; open wallet is ${wallet.coin.name} — applies on next ${coin.name} open.`,
      );
      return false;
    }
    // For example, an automatic pick for Zano during a restore scan returns false, while the
    // user's own choice, or any pick for Monero, goes on.
    if (!userInitiated && wallet.isRestoreScanActive && coin !== CoinType.monero) {
      AppLogger.i(
        `Node auto-pick to ${address} recorded only; the open ${coin.name} wallet is mid restore scan (applies on next open).`,
      );
      return false;
    }
    AppLogger.i(`Repointing open wallet at ${url}`);
    const isApplied = repoint(wallet, url).then(() => true);
    // The limit ends the wait, not the work: repoint runs on and may still succeed after false was
    // returned.
    return withTimeLimit(isApplied, this.#limitMs, () => {
      AppLogger.w(
        `Node switch to ${address} still applying after ${Math.trunc(this.#limitMs / 1000)}s; recorded — the engine bind completes in the background.`,
      );
      return false;
    });
  }
}

/** Leads an open wallet to another node, where its sync goes on. */
export async function repoint(wallet: LifecycleWallet, url: string): Promise<void> {
  // Sync must come second: if connecting rejects, it is not started.
  await wallet.connectToNode(new Node({ address: url, state: 'disconnected' }));
  await wallet.startSync();
}

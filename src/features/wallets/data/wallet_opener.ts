/*
 * Opens a stored wallet inside one session change: checks that it may and can be opened, waits for
 * the node pick and earlier closes, opens it, starts its sync and hands it to the session. The
 * lock token from the request is checked when the session begins and again after the move to a
 * newer node. Reasons meant for the user are thrown as `UnlockRefused`; other errors pass through
 * unchanged.
 */
import { CoinType } from '#/core/coins/coin_type';
import { EngineBusyException } from '#/core/error/exceptions';
import { WalletFailure } from '#/core/error/failures';
import { awaitPendingAutoPick } from '#/core/nodes/await_pending_auto_pick';
import type { NodeSelectionService } from '#/core/nodes/node_selection_service';
import type { UnlockedWith, WalletSessionManager } from '#/core/session/wallet_session_manager';
import type { SecureStorage } from '#/core/storage/secure_storage';
import { AppLogger } from '#/core/utils/logger';
import { PhaseTimer } from '#/core/utils/phase_timer';
import type { LifecycleWallet, LifecycleWalletFactory, WalletBase } from '#/core/wallet/lifecycle_wallet';
import { Node } from '#/core/wallet/node';
import { hasPendingZanoScan } from '#/core/wallet/zano/restore_scan';
import { defaultWalletFilePath } from '#/core/wallet_files/default_wallet_file_path';
import { walletOpenableAt } from '#/core/wallet_files/wallet_file_exists';
import type { FileSystem } from '#/platform/files/file_system';
import { delay, withTimeLimit } from '#/toolkit/timers';
import { UnlockRefused } from './unlock_refused';

/**
 * Milliseconds. A new try is made only if it would start within the budget: a failure at 12 s
 * leads to one at 14 s, but a failure at 14 s ends it, since 16 s is past 15 s.
 */
const busyEngineBudget = 15_000;
const busyEngineRetryPause = 2_000;
const repointWait = 2_000;

export interface WalletOpenerParts {
  readonly files: FileSystem;
  readonly nodes: Pick<NodeSelectionService, 'activeNode' | 'pendingAutoPick'>;
  readonly session: WalletSessionManager;
  readonly storage: SecureStorage;
  readonly walletFactory: LifecycleWalletFactory;
}

export interface OpenRequest {
  readonly walletId: string;
  readonly password: string;
  /** The session's lock generation when the unlock began. */
  readonly lockToken: number;
  /** Left out: the session keeps what it knows. */
  readonly unlockedWith?: UnlockedWith;
}

/** Opens a stored wallet, lets it sync and makes it the session's. */
export class WalletOpener {
  readonly #parts: WalletOpenerParts;

  constructor(parts: WalletOpenerParts) {
    this.#parts = parts;
  }

  /**
   * Run as a session change, so that opening counts as one for whoever asks `isChanging`.
   */
  open(request: OpenRequest): Promise<WalletBase> {
    return this.#parts.session.changeSession(() => this.#open(request));
  }

  async #open({ walletId, password, lockToken, unlockedWith }: OpenRequest): Promise<WalletBase> {
    const { files, nodes, session, storage, walletFactory } = this.#parts;
    if (session.isDeleting(walletId)) {
      throw new UnlockRefused(new WalletFailure('This wallet is being deleted.'));
    }
    const path = defaultWalletFilePath(files, walletId);
    if (!(await walletOpenableAt(files, path))) {
      throw new UnlockRefused(new WalletFailure('No wallet found to unlock.'));
    }
    // Without a stored coin the wallet is taken for a Zano one.
    const coin = (await storage.readWalletCoin(walletId)) ?? CoinType.zano;

    const timer = new PhaseTimer();
    // Read from the files, because there is no wallet object yet to ask. Other chains skip the
    // check.
    const restoreScan = coin === CoinType.zano && (await hasPendingZanoScan(files, path));
    await awaitPendingAutoPick(nodes, { restoreScan });
    timer.lap('autoPick');
    // An earlier wallet may still be closing and holding the engine that this one needs.
    await session.pendingCloses;
    timer.lap('previousClose');

    // Read after the wait for the pick and kept, so that a pick landing during the opening shows
    // up as a different URL.
    const { url } = nodes.activeNode(coin);
    const wallet = await walletFactory({ coin, path, password });
    try {
      await openWaitingOutABusyEngine(wallet);
      timer.lap('open');
      await wallet.startSync();
      timer.lap('startSync');
    } catch (error) {
      // Left open, it would keep its engine from the next try.
      session.discard(wallet, 'its unlock failed');
      throw error;
    }
    // If the app locked while the wallet opened, the token no longer fits and the unlock ends
    // here.
    if (!session.beginUnlessLocked(lockToken, walletId, wallet, { unlockedWith })) {
      throw lockedMeanwhile();
    }
    // After two seconds the unlock goes on and the move continues by itself.
    // `#repointIfPickLanded` catches connection errors, so a node that can't be reached doesn't
    // end the unlock.
    await withTimeLimit(this.#repointIfPickLanded(wallet, url), repointWait, () =>
      AppLogger.i('Unlock: the wallet is open; it moves to its new node in the background.'),
    );
    timer.lap('repoint');
    // The move may have taken up to two seconds, in which the app can lock again. The session has
    // begun by now, so the generation is compared directly.
    if (session.lockGeneration !== lockToken) {
      throw lockedMeanwhile();
    }
    AppLogger.i(`Unlock: opened and started syncing wallet "${walletId}".`);
    AppLogger.i(`perf.unlock ${coin.name} ${timer.summary()}`);
    return wallet;
  }

  /** Leads the wallet to the node that was chosen while it opened at `boundUrl`. */
  async #repointIfPickLanded(wallet: LifecycleWallet, boundUrl: string): Promise<void> {
    const { coin } = wallet;
    const { url } = this.#parts.nodes.activeNode(coin);
    if (url === boundUrl) {
      return;
    }
    // A scanning Monero wallet may change its node; on other chains the wallet stays where its
    // scan began.
    if (wallet.isRestoreScanActive && coin !== CoinType.monero) {
      AppLogger.i(`Unlock: node pick landed mid-scan; the ${coin.name} wallet stays at ${boundUrl}.`);
      return;
    }
    AppLogger.i(`Unlock: node pick landed mid-open; repointing ${coin.name} wallet to ${url}.`);
    try {
      await wallet.connectToNode(new Node({ address: url, state: 'disconnected' }));
      // Sync was started at the old node, so it is started again after the change.
      await wallet.startSync();
    } catch (error) {
      AppLogger.w(`Unlock: post-open repoint to ${url} failed (keeping the bound node): ${error}`);
    }
  }
}

/**
 * Shared, so that every stop because of a lock gives the user the same sentence.
 */
export function lockedMeanwhile(): UnlockRefused {
  return new UnlockRefused(
    new WalletFailure('The app locked before the wallet opened. Unlock it to continue.'),
  );
}

async function openWaitingOutABusyEngine(wallet: LifecycleWallet): Promise<void> {
  const timer = new PhaseTimer();
  for (;;) {
    try {
      // The `await` matters: without it a rejected `open` would leave the function past the
      // `catch`, and there would be no second try.
      return await wallet.open();
    } catch (error) {
      const hasTimeLeft = timer.totalMs + busyEngineRetryPause < busyEngineBudget;
      // Only a busy engine is worth waiting for. Other errors, such as a wrong password, are
      // thrown at once.
      if (!(error instanceof EngineBusyException && hasTimeLeft)) {
        throw error;
      }
      AppLogger.i('Unlock: the previous wallet still holds the engine; trying again shortly.');
      await delay(busyEngineRetryPause);
    }
  }
}

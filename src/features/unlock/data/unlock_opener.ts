/*
 * Opens one wallet from its default path and hands it back once it is open. The whole opening runs
 * as a change of session, so it takes its turn behind one that is under way. It refuses a wallet
 * that is being deleted, finds the coin in secure storage and leaves the rest to openWallet, to
 * which it gives its limits and its wording for the log. Errors pass through to the caller.
 */
import { CoinType } from '#/core/coins/coin_type';
import { type OpenWalletServices, openWallet } from '#/core/lifecycle/open/open_wallet';
import { WalletRefusedFailure } from '#/core/lifecycle/wallet_refused_failure';
import type { UnlockedWith } from '#/core/session/wallet_session_manager';
import type { SecureStorage } from '#/core/storage/secure_storage';
import { AppLogger } from '#/core/utils/logger';
import { PhaseTimer } from '#/core/utils/phase_timer';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { defaultWalletFilePath } from '#/core/wallet_files/default_wallet_file_path';
import { WalletMessages } from '#/l10n/wallet_messages';
import { UnlockRefused } from './unlock_refused';

/** An engine needs as long as it needs, because there is no other wallet to go back to. */
const limits = { total: Number.POSITIVE_INFINITY, busy: 15_000 };

const words = {
  landed: 'Unlock: node pick landed mid-open',
  moving: 'repointing',
  move: 'Unlock: post-open repoint',
  before: 'bound node',
  failed: 'its unlock failed',
};

interface UnlockOpenerServices extends OpenWalletServices {
  readonly storage: SecureStorage;
}

export interface UnlockOpening {
  readonly walletId: string;
  readonly password: string;
  /** The session's lock generation when the unlock began. */
  readonly lockToken: number;
  /** Left out: the session keeps what it knows. */
  readonly unlockedWith?: UnlockedWith;
}

/** Opens the wallet that an unlock leads to. */
export class UnlockOpener {
  readonly #services: UnlockOpenerServices;

  constructor(services: UnlockOpenerServices) {
    this.#services = services;
  }

  open(opening: UnlockOpening): Promise<WalletBase> {
    return this.#services.session.changeSession(() => this.#open(opening));
  }

  /**
   * `proof` gathers the rest, lockToken and unlockedWith. An unlockedWith that was left out stays
   * absent this way instead of being passed on as undefined.
   */
  async #open({ password, walletId, ...proof }: UnlockOpening): Promise<WalletBase> {
    const { files, session, storage } = this.#services;
    // Checked inside the change of session, so a deletion that began while this unlock waited its
    // turn is noticed too.
    if (session.isDeleting(walletId)) {
      throw new UnlockRefused(new WalletRefusedFailure(WalletMessages.beingDeleted));
    }
    // A wallet without a stored coin is taken for Zano.
    const coin = (await storage.readWalletCoin(walletId)) ?? CoinType.zano;
    const timer = new PhaseTimer();
    const wallet = await openWallet(this.#services, {
      ...proof,
      walletId,
      location: { coin, path: defaultWalletFilePath(files, walletId), password },
      makeRoom: async () => {
        // The previous wallet may still be closing. The wait gets a lap of its own, so it isn't
        // counted as part of the opening.
        await session.pendingCloses;
        timer.lap('previousClose');
      },
      limits,
      timer,
      onBusy: () => AppLogger.i('Unlock: the previous wallet still holds the engine; trying again shortly.'),
      words,
    });
    // Ends the last lap before the summary below is taken.
    timer.lap('repoint');
    AppLogger.i(`Unlock: opened and started syncing wallet "${walletId}".`);
    AppLogger.i(`perf.unlock ${coin.name} ${timer.summary()}`);
    return wallet;
  }
}

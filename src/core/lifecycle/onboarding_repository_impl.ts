/*
 * Decides whether a change to the wallets may start, runs it as a session change, and leaves the
 * work itself to the add, remove, switch and lend helpers. Creating, restoring and deleting first
 * ask for a refusal and then run inside `changeSession`, so that two of them can't overlap. A
 * detached restore goes the other way: it needs the lease that makes the others refuse. One loan
 * object ties these rules together, shared by this class, the switches and the lending.
 */
import { WalletMessages } from '#/l10n/wallet_messages';
import type { CoinType } from '../coins/coin_type';
import { WalletFailure } from '../error/failures';
import { attempt, type Failed, ok, type Result } from '../error/result';
import type { WalletRecord } from '../registry/wallet_record';
import { AppLogger } from '../utils/logger';
import { addWallet, type NewWallet } from './add/add_wallet';
import type { CreateWalletParams } from './add/create_wallet_params';
import {
  DetachedRestoreFailed,
  type DetachedRestoreOutcome,
  type DetachedRestoreRequest,
  type DetachedWalletRestorer,
} from './add/detached_wallet_restorer';
import { restoreDetachedWallet } from './add/restore_detached_wallet';
import type { RestoreWalletParams } from './add/restore_wallet_params';
import type { EngineLease, LeaseOptions } from './lend/engine_lease';
import { EngineLending } from './lend/engine_lending';
import type { EngineLoan } from './lend/engine_loan';
import type { OnboardingRepository } from './onboarding_repository';
import { reopenWallet } from './open/reopen_wallet';
import { refuse, refuseWhileInUse, stoppedByLock } from './refusals';
import { removeWallet } from './remove/remove_wallet';
import { WalletSwitches } from './switch/wallet_switches';
import type { WalletServices } from './wallet_services';

/** The one object that brings wallets into existence, opens them in place of one another and removes them. */
export class OnboardingRepositoryImpl implements OnboardingRepository, EngineLease, DetachedWalletRestorer {
  readonly #services: WalletServices;
  /**
   * All three holders must have this same object. With a copy, a lease would go unnoticed by the
   * checks here or in the switches.
   */
  readonly #loan: EngineLoan = { isActive: false };
  readonly #switches: WalletSwitches;
  readonly #lending: EngineLending;

  constructor(services: WalletServices) {
    this.#services = services;
    this.#switches = new WalletSwitches(services, this.#loan);
    // Built last, because it takes the switches as well as the loan.
    this.#lending = new EngineLending(services, this.#loan, this.#switches);
  }

  async createWallet(params: CreateWalletParams): Promise<Result<string>> {
    // A refusal is returned as it is; null from `#refuseNew` lets `??` go on to the adding, which
    // otherwise never starts.
    return (
      this.#refuseNew('create', params) ??
      this.#add({
        ...params,
        origin: 'create',
        passphrase: '',
        restoreHeight: null,
        make: (wallet) => wallet.generate(),
      })
    );
  }

  async restoreWallet(params: RestoreWalletParams): Promise<Result<void>> {
    const { seedPhrase: seed, passphrase, restoreHeight } = params;
    const result =
      this.#refuseNew('restore', params) ??
      (await this.#add({
        ...params,
        origin: 'restore',
        // `make` has to resolve to the phrase. Restoring yields none, so the one that was entered
        // is passed on.
        make: async (wallet) => {
          await wallet.restore({ seed, passphrase, restoreHeight });
          return seed;
        },
      }));
    // The caller already has the phrase, so a success is stripped of it, while a failure goes
    // through unchanged.
    return result.ok ? ok() : result;
  }

  async restoreDetached(request: DetachedRestoreRequest): Promise<DetachedRestoreOutcome> {
    // While the engines are lent no session wallet holds them, which is what a bulk restore relies
    // on. It therefore skips `#refuseNew`, which would refuse it for that very lease.
    if (!this.#loan.isActive) {
      AppLogger.e('Onboarding: a detached restore was asked for without the engine lease.');
      return new DetachedRestoreFailed({ reason: 'A bulk restore must hold the engine lease.' });
    }
    return restoreDetachedWallet(this.#services, request);
  }

  listWallets(coin: CoinType): readonly WalletRecord[] {
    return this.#services.registry.forCoin(coin);
  }

  switchToWallet(walletId: string): Promise<Result<void>> {
    // Read now, not when the switch's turn comes. If the app locks in between, the generation has
    // moved on, and the opening stops with an `AppLockedError`.
    const { lockGeneration } = this.#services.session;
    return this.#switches.queue({ walletId, lockToken: lockGeneration, requirePin: true });
  }

  async deleteWallet(walletId: string): Promise<Result<void>> {
    const { session } = this.#services;
    const operation = `delete of "${walletId}"`;
    // An unlock with the PIN allows any wallet to be deleted. Without it only the open one can go:
    // with monero_1 open, zano_1 is refused.
    if (session.unlockedWith !== 'pin' && session.walletId !== walletId) {
      AppLogger.i(`Onboarding: ${operation} refused — the app was not unlocked with its PIN.`);
      return refuse(WalletMessages.notDeleted);
    }
    const refusal = refuseWhileInUse(this.#loan, session, operation);
    if (refusal) {
      return refusal;
    }
    // No `await` lies between the check above and this mark, so a second call can't slip in
    // between them.
    session.beginDeleting(walletId);
    try {
      // The `await` matters: without it `finally` would run at once and take the mark away while
      // the wallet is still being removed.
      return await session.changeSession(() => removeWallet(this.#services, walletId));
    } finally {
      session.endDeleting();
    }
  }

  renameWallet(walletId: string, displayName: string): Promise<Result<void>> {
    return attempt(
      async () => {
        const { registry, renameDecoysOf } = this.#services;
        // Looked up before the renaming, because the old name is needed to tell whether anything
        // changed. An unknown id skips the decoys.
        const wallet = registry.byId(walletId);
        await registry.rename(walletId, displayName);
        if (wallet && wallet.displayName !== displayName) {
          await renameDecoysOf(wallet, displayName);
        }
      },
      (error) => new WalletFailure(`Failed to rename wallet: ${error}`),
    );
  }

  markBackupConfirmed(walletId: string): Promise<Result<void>> {
    return attempt(
      async () => {
        await this.#services.registry.markBackupConfirmed(walletId);
        AppLogger.i(`Onboarding: recovery phrase shown for "${walletId}".`);
      },
      (error) => {
        AppLogger.e(`Onboarding: recording the backup for "${walletId}" failed`, error);
        return new WalletFailure(`Failed to record backup: ${error}`);
      },
    );
  }

  get canReleaseEngine(): boolean {
    return this.#lending.canReleaseEngine;
  }

  get isEngineLent(): boolean {
    return this.#lending.isEngineLent;
  }

  /**
   * Unlike the methods that return a `Result`, this one rejects, both when the lease is refused
   * and when `body` fails.
   */
  withEngineReleased<T>(body: () => Promise<T>, options?: LeaseOptions): Promise<T> {
    return this.#lending.withEngineReleased(body, options);
  }

  /** After a failure the wallet is open again that was open before. */
  #add(plan: NewWallet): Promise<Result<string>> {
    const { session } = this.#services;
    // Noted before the change begins, since adding can close the open wallet and the session would
    // then no longer know its id.
    const before = { walletId: session.walletId, lockToken: session.lockGeneration };
    return session.changeSession(async () => {
      const result = await addWallet(this.#services, plan);
      if (!result.ok) {
        // Part of the same session change, so other work is refused until the earlier wallet is
        // back. It stays closed if the app locked meanwhile, and nothing happens if it never left
        // the session.
        await reopenWallet(session, this.#switches, before, 'Onboarding');
      }
      return result;
    });
  }

  /**
   * Null means go ahead. A lease or a running change is reported first; only then does a taken id
   * count, such as monero_5 when its record already exists.
   */
  #refuseNew(
    operation: 'create' | 'restore',
    { walletId }: Pick<CreateWalletParams, 'walletId'>,
  ): Failed | null {
    const { registry, session } = this.#services;
    const refusal = refuseWhileInUse(this.#loan, session, operation);
    if (refusal) {
      return refusal;
    }
    // An earlier try went through while the app locked. Another one would replace its keys.
    return registry.byId(walletId) ? stoppedByLock(`${operation} of "${walletId}"`) : null;
  }
}

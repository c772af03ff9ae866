/*
 * Lends the wallet engine to a task that needs it free: closes the open wallet, runs the task,
 * then opens the wallet again. The shared `EngineLoan` marks the time in between, and the whole
 * loan is one session change.
 */
import { EngineBusyException } from '#/core/error/exceptions';
import { AppLogger } from '#/core/utils/logger';
import { needsScanInterrupt } from '#/core/wallet/needs_scan_interrupt';
import type { EngineLease } from '../domain/engine_lease';
import { closeActiveSession } from './close_active_session';
import type { EngineLoan } from './engine_loan';
import type { OnboardingServices } from './onboarding_services';
import { sentences } from './refusals';
import type { WalletSwitches } from './wallet_switches';

export class EngineLending implements EngineLease {
  readonly #services: OnboardingServices;
  readonly #loan: EngineLoan;
  readonly #switches: WalletSwitches;

  constructor(services: OnboardingServices, loan: EngineLoan, switches: WalletSwitches) {
    this.#services = services;
    this.#loan = loan;
    this.#switches = switches;
  }

  get canReleaseEngine(): boolean {
    return this.#obstacle === null;
  }

  async withEngineReleased<T>(body: () => Promise<T>): Promise<T> {
    // Read once, so that the reason in the exception is the one that was checked.
    const obstacle = this.#obstacle;
    if (obstacle !== null) {
      throw new EngineBusyException(obstacle);
    }
    const { session } = this.#services;
    // Taken before the session closes, because afterwards it no longer names the wallet to reopen.
    const { lockGeneration, walletId } = session;
    // Set before the first wait, so that a second request finds the engine lent.
    this.#loan.isActive = true;
    // One change until the wallet is open again, so that nobody opens another in between.
    return session.changeSession(async () => {
      // The `finally` also runs when closing or the body fails: the loan ends and the reopening is
      // tried either way.
      try {
        await closeActiveSession(this.#services);
        return await body();
      } finally {
        await this.#endLoan();
        await this.#reopen(walletId, lockGeneration);
      }
    });
  }

  /** As a sentence. */
  get #obstacle(): string | null {
    const { session } = this.#services;
    if (this.#loan.isActive) {
      return sentences.lent;
    }
    if (needsScanInterrupt(session.wallet)) {
      return 'A wallet is still recovering its history.';
    }
    return session.isChanging ? sentences.changing : null;
  }

  async #endLoan(): Promise<void> {
    try {
      await this.#services.engineIdle();
    } finally {
      // Cleared even if waiting for the idle engine fails; otherwise every later loan would be
      // refused.
      this.#loan.isActive = false;
    }
  }

  async #reopen(walletId: string | null, lockToken: number): Promise<void> {
    const { session } = this.#services;
    if (walletId === null) {
      return;
    }
    // A lock during the loan changed the generation. Opening the wallet now would go round the
    // lock.
    if (lockToken !== session.lockGeneration) {
      AppLogger.i(`Engine lease: the app locked meanwhile; leaving "${walletId}" for the unlock to open.`);
      return;
    }
    if (session.walletId !== null) {
      AppLogger.w(
        `Engine lease: "${session.walletId}" is open now; leaving it rather than reopening "${walletId}".`,
      );
      return;
    }
    const result = await this.#switches.queue({ walletId, lockToken, requirePin: false });
    if (result.ok) {
      AppLogger.i(`Engine lease: reopened "${walletId}".`);
    } else {
      AppLogger.e(`Engine lease: could not reopen "${walletId}" afterwards: ${result.failure.message}`);
    }
  }
}

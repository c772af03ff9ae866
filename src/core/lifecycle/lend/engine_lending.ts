/*
 * Lends the engines out by closing the open wallet, running the caller's work and opening the
 * wallet again, all within one session change. The shared `EngineLoan` is marked active meanwhile,
 * which keeps others from opening, making or deleting wallets. The loan has to end before the
 * wallet is reopened.
 */
import { WalletMessages } from '#/l10n/wallet_messages';
import { EngineBusyException } from '../../error/exceptions';
import { PendingSwitch } from '../../session/pending_switch';
import { needsScanInterrupt } from '../../wallet/needs_scan_interrupt';
import { closeActiveSession } from '../open/close_active_session';
import { reopenWallet } from '../open/reopen_wallet';
import type { WalletSwitches } from '../switch/wallet_switches';
import type { WalletServices } from '../wallet_services';
import type { EngineLease, LeaseOptions } from './engine_lease';
import type { EngineLoan } from './engine_loan';

export class EngineLending implements EngineLease {
  readonly #services: WalletServices;
  readonly #loan: EngineLoan;
  readonly #switches: WalletSwitches;

  constructor(services: WalletServices, loan: EngineLoan, switches: WalletSwitches) {
    this.#services = services;
    this.#loan = loan;
    this.#switches = switches;
  }

  get canReleaseEngine(): boolean {
    // Asks without leave to stop a recovery, so it is false during one, even though
    // `stopsRecovery` would get past that.
    return this.#obstacleTo({}) === null;
  }

  get isEngineLent(): boolean {
    return this.#loan.isActive;
  }

  async withEngineReleased<T>(body: () => Promise<T>, options: LeaseOptions = {}): Promise<T> {
    const obstacle = this.#obstacleTo(options);
    if (obstacle !== null) {
      throw new EngineBusyException(obstacle);
    }
    const { session } = this.#services;
    // Noted before the session closes, as it is needed afterwards to reopen the same wallet.
    const before = { walletId: session.walletId, lockToken: session.lockGeneration };
    // No `await` lies between the check and this line, so two callers can't both get the loan.
    this.#loan.isActive = true;
    // One change until the wallet is open again, so that nobody opens another in between.
    return session.changeSession(async () => {
      try {
        const closing = closeActiveSession(this.#services, { forSwitch: options.stopsRecovery });
        // Comes before the `await`, so that the wallet already counts as opening while it closes.
        this.#showAsOpening(before.walletId);
        await closing;
        return await body();
      } finally {
        try {
          await this.#endLoan();
          await reopenWallet(session, this.#switches, before, 'Engine lease');
        } finally {
          // Runs even when the reopening fails, else the wallet would appear to be opening
          // forever.
          session.endPendingSwitch(before.walletId ?? '');
        }
      }
    });
  }

  /** Else screens would take it for closed, lead away from it and ask for the PIN. */
  #showAsOpening(walletId: string | null): void {
    const { registry, session } = this.#services;
    const coin = registry.byId(walletId ?? '')?.coin;
    if (walletId !== null && coin) {
      session.beginPendingSwitch(new PendingSwitch({ walletId, coin }));
    }
  }

  /** As a sentence. */
  #obstacleTo({ stopsRecovery = false }: LeaseOptions): string | null {
    const { session } = this.#services;
    // Checked first, so that a loan is named as the reason even when the session is changing too.
    if (this.#loan.isActive) {
      return WalletMessages.engineLent;
    }
    if (!stopsRecovery && needsScanInterrupt(session.wallet)) {
      return WalletMessages.stillRecovering;
    }
    return session.isChanging ? WalletMessages.stillOpening : null;
  }

  async #endLoan(): Promise<void> {
    try {
      await this.#services.engineIdle();
    } finally {
      // Cleared even when the wait fails, else every later request would be refused as lent.
      this.#loan.isActive = false;
    }
  }
}

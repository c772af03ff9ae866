import type { Cancel } from '#/toolkit/cancel';
import type { WalletBase } from '../wallet/lifecycle_wallet';
import type { WalletSessionManager } from './wallet_session_manager';

/** The open wallet, as long as the screen that was made for it may speak of it. */
export class ScreenSession {
  readonly wallet: WalletBase;
  readonly walletId: string;
  /** Nobody fills in anything here that is lost when the wallet closes. */
  readonly onlyShows: boolean = false;
  readonly #sessions: WalletSessionManager;
  readonly #generation: number;
  #isLeft = false;

  constructor(walletId: string, wallet: WalletBase, sessions: WalletSessionManager) {
    this.wallet = wallet;
    this.walletId = walletId;
    this.#sessions = sessions;
    this.#generation = sessions.generation;
  }

  /** False for good once the screen has gone, the wallet was closed or the app locked. Whoever has waited asks it again. */
  get isActive(): boolean {
    return !this.#isLeft && this.isOpen;
  }

  /** The same, also after the screen has gone: for what the user has ordered there. */
  get isOpen(): boolean {
    return !this.wallet.isClosed && this.#sessions.generation === this.#generation;
  }

  /** Called while the wallet still answers: it closes right afterwards. */
  onEnd(listener: () => void): Cancel {
    return this.#sessions.addListener(() => {
      if (!this.isActive) {
        listener();
      }
    });
  }

  leave(): void {
    this.#isLeft = true;
  }
}

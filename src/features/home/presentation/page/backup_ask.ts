import type { StateHolder } from '#/toolkit/bloc';
import type { Cancel } from '#/toolkit/cancel';
import { startTimer } from '#/toolkit/timers';
import type { WalletHomeState } from '../wallet_home_state';

const patienceMs = 3_000;

/** Decides when the owner of a wallet with money is asked to back it up: in a quiet moment, and never over a payment. */
export class BackupAsk {
  readonly #home: StateHolder<WalletHomeState>;
  readonly #ask: (canShow: () => boolean) => Promise<void>;
  #payments = 0;
  #isClosed = false;
  #cancelTimer: Cancel = () => {};

  /** @param ask Shows the question if it is due. It asks `canShow` right before that. */
  constructor(home: StateHolder<WalletHomeState>, ask: (canShow: () => boolean) => Promise<void>) {
    this.#home = home;
    this.#ask = ask;
  }

  /** Something has happened that speaks for the question. */
  schedule(): void {
    this.#cancelTimer();
    this.#cancelTimer = startTimer(patienceMs, () => void this.#tryNow());
  }

  /** Holds the question back while a payment is announced. It comes right after that. */
  async after(announcement: Promise<void>): Promise<void> {
    this.#payments += 1;
    try {
      await announcement;
    } finally {
      this.#payments -= 1;
    }
    await this.#tryNow();
  }

  close(): void {
    this.#isClosed = true;
    this.#cancelTimer();
  }

  async #tryNow(): Promise<void> {
    const canShow = () => !this.#isClosed && this.#payments === 0;
    if (canShow() && this.#home.state.holdsFunds) {
      await this.#ask(canShow);
    }
  }
}

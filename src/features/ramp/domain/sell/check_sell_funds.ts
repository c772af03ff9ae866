import type { Failure } from '#/core/error/failures';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { type DepositDraft, draftBlocker } from '#/features/swap/domain/fees/draft_blocker';
import { token } from '#/toolkit/locator';

/** Whether the wallet that was open when this was made could pay for a sale. */
export class CheckSellFunds {
  readonly #wallet: WalletBase;

  constructor(wallet: WalletBase) {
    this.#wallet = wallet;
  }

  /** Gives what surely keeps it from that. Any other trouble may be over by the time the coins are to leave. */
  call(sale: DepositDraft): Promise<Failure | null> {
    return draftBlocker(this.#wallet, sale);
  }
}

export const checkSellFundsToken = token<CheckSellFunds>('CheckSellFunds');

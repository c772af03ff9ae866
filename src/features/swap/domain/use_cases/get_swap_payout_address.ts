/*
 * Finds the payout address of the wallet given to the constructor and turns an error on the way
 * into a failed `Result`. The wallet is never exchanged afterwards, so another open wallet needs
 * another instance; the container therefore makes a new one at each lookup.
 */
import { failureOf } from '#/core/error/failure_of';
import { WalletFailure } from '#/core/error/failures';
import { attempt, type Result } from '#/core/error/result';
import { swapPayoutAddressOf } from '#/core/registry/swap_payout_address_of';
import type { WalletBase } from '#/core/wallet/lifecycle_wallet';
import { token } from '#/toolkit/locator';

/** Where swaps pay out to in the wallet that was open when this was made. */
export class GetSwapPayoutAddress {
  readonly #wallet: WalletBase;

  constructor(wallet: WalletBase) {
    this.#wallet = wallet;
  }

  call(): Promise<Result<string>> {
    return attempt(
      () => swapPayoutAddressOf(this.#wallet),
      (error) => failureOf(error, WalletFailure, 'Failed to load the swap payout address'),
    );
  }
}

export const getSwapPayoutAddressToken = token<GetSwapPayoutAddress>('GetSwapPayoutAddress');

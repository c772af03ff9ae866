import { token } from '#/toolkit/locator';
import { failureOf } from '../error/failure_of';
import { WalletFailure } from '../error/failures';
import { attempt, type Result } from '../error/result';
import type { WalletBase } from '../wallet/lifecycle_wallet';

/** Reads the address of the wallet that was open when this was made. */
export class GetReceiveAddress {
  readonly #wallet: Pick<WalletBase, 'getAddress'>;

  constructor(wallet: Pick<WalletBase, 'getAddress'>) {
    this.#wallet = wallet;
  }

  call(): Promise<Result<string>> {
    return attempt(
      () => this.#wallet.getAddress(),
      (error) => failureOf(error, WalletFailure, 'Failed to load receive address'),
    );
  }
}

export const getReceiveAddressToken = token<GetReceiveAddress>('GetReceiveAddress');

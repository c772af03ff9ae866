import type { Result } from '#/core/error/result';
import { token } from '#/toolkit/locator';
import type { SendRepository } from './send_repository';
import type { TransferRequest } from './transfer_request';

export interface SubmitTransferParams {
  readonly request: TransferRequest;
}

/** Pays at once, from the open wallet, and gives the transaction's id. */
export class SubmitTransfer {
  readonly #repository: Pick<SendRepository, 'submitTransfer'>;

  constructor(repository: Pick<SendRepository, 'submitTransfer'>) {
    this.#repository = repository;
  }

  call({ request }: SubmitTransferParams): Promise<Result<string>> {
    return this.#repository.submitTransfer(request);
  }
}

export const submitTransferToken = token<SubmitTransfer>('SubmitTransfer');

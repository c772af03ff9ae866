import { token } from '#/toolkit/locator';
import type { Result } from '../error/result';
import type { Payment, RecordPayment } from './payment';
import type { SendRepository } from './send_repository';
import type { TransferRequest } from './transfer_request';

export interface SubmitTransferParams {
  readonly payment: Payment;
  readonly request: TransferRequest;
  readonly record: RecordPayment;
}

/** Pays at once, and gives the transaction's id. Null when the session has ended: nobody is there to be told. */
export class SubmitTransfer {
  readonly #repository: Pick<SendRepository, 'submitTransfer'>;

  constructor(repository: Pick<SendRepository, 'submitTransfer'>) {
    this.#repository = repository;
  }

  call({ payment, record, request }: SubmitTransferParams): Promise<Result<string> | null> {
    return this.#repository.submitTransfer(payment, request, record);
  }
}

export const submitTransferToken = token<SubmitTransfer>('SubmitTransfer');

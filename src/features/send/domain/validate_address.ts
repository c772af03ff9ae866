import { ValidationFailure } from '#/core/error/failures';
import { fail, type Result } from '#/core/error/result';
import type { SendRepository } from '#/core/payments/send_repository';
import { token } from '#/toolkit/locator';

export interface ValidateAddressParams {
  readonly address: string;
}

/** Asks the open wallet whether it can pay to the address. */
export class ValidateAddress {
  readonly #repository: Pick<SendRepository, 'validateAddress'>;

  constructor(repository: Pick<SendRepository, 'validateAddress'>) {
    this.#repository = repository;
  }

  async call({ address }: ValidateAddressParams): Promise<Result<boolean>> {
    const trimmed = address.trim();
    return trimmed === ''
      ? fail(new ValidationFailure('Destination address is required', 'address'))
      : this.#repository.validateAddress(trimmed);
  }
}

export const validateAddressToken = token<ValidateAddress>('ValidateAddress');

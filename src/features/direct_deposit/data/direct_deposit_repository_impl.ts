/*
 * Passes requests on to the client and gives its answers back as Results, after the extract
 * functions have read the raw records into an account and swaps. The work goes through ask, which
 * gives a failure the name of its operation. Nothing is remembered between calls but the client
 * itself.
 */
import type { DirectDepositAccount } from '#/core/direct_deposit/direct_deposit_account';
import { ValidationException } from '#/core/error/exceptions';
import { failureOf } from '#/core/error/failure_of';
import { ServerFailure, UnexpectedFailure } from '#/core/error/failures';
import { attempt, type Result, valueOr } from '#/core/error/result';
import { DirectDepositProfile } from '../domain/direct_deposit_profile';
import type { DirectDepositRepository } from '../domain/direct_deposit_repository';
import type { DirectDepositClient } from './direct_deposit_client';
import { extractAccount } from './extract_account';
import { extractSwaps } from './extract_swaps';

export class DirectDepositRepositoryImpl implements DirectDepositRepository {
  readonly #client: DirectDepositClient;

  constructor(client: DirectDepositClient) {
    this.#client = client;
  }

  enable(zanoAddress: string, label: string): Promise<Result<DirectDepositAccount>> {
    return ask('Could not enable Direct Deposit', async () => {
      // Checked inside the callback, so the exception reaches attempt as a failed call would, and
      // no request is sent.
      if (zanoAddress === '') {
        throw new ValidationException('Missing wallet address for Direct Deposit.', 'zanoAddress');
      }
      return extractAccount(await this.#client.createUser(zanoAddress, label));
    });
  }

  refresh(userId: string): Promise<Result<DirectDepositProfile>> {
    return ask('Could not refresh Direct Deposit', async () => {
      // One record gives both parts. If the account can't be read, there is no profile, even when
      // the swaps are fine.
      const record = await this.#client.getUser(userId);
      return new DirectDepositProfile({
        account: await extractAccount(record, userId),
        swaps: extractSwaps(record),
      });
    });
  }

  armDetection(userId: string): Promise<Result<void>> {
    return ask('Could not arm deposit detection', () => this.#client.expectDeposit(userId));
  }

  async checkHealth(): Promise<boolean> {
    // A failed call gives false too, so the caller can't tell it from a service that says it is
    // ill.
    return valueOr(await ask('Could not check Direct Deposit', () => this.#client.health()), false);
  }
}

function ask<T>(operation: string, run: () => Promise<T>): Promise<Result<T>> {
  return attempt(run, (error) => failureOf(error, ServerFailure, operation, UnexpectedFailure));
}

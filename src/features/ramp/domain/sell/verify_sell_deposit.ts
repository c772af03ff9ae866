/*
 * Polls the order of a sale until it names a deposit, then has `checkSellDeposit` compare that
 * with what was agreed. `call` owns the loop and its time limit, and `depositOf` sorts each answer
 * into "not yet", which is null, or a final result. A closed order or a mismatch ends the wait at
 * once. Trouble with the request itself is logged and tried again.
 */
import type { Asset } from '#/core/assets/asset';
import type { CoinType } from '#/core/coins/coin_type';
import { fail, type Result } from '#/core/error/result';
import { AppLogger } from '#/core/utils/logger';
import { token } from '#/toolkit/locator';
import { delay } from '#/toolkit/timers';
import { RampDepositTimeoutFailure, RampOrderClosedFailure } from '../ramp_failures';
import type { RampOrder } from '../ramp_order';
import type { RampOrderRecord } from '../ramp_order_record';
import type { RampRepository } from '../ramp_repository';
import type { RampReturn } from '../ramp_return';
import { checkSellDeposit } from './check_sell_deposit';
import type { VerifiedSellDeposit } from './verified_sell_deposit';

const pollMs = 3_000;
/**
 * Looked at between requests, so it doesn't cut short one that is under way, and a slow answer can
 * stretch the wait beyond it.
 */
const limitMs = 60_000;

export interface VerifySellDepositParams {
  readonly record: RampOrderRecord;
  readonly coin: CoinType;
  readonly asset: Asset;
  /** What MoonPay's page said. Null: it was closed before. */
  readonly result: RampReturn | null;
  /** False once nobody waits for the answer. */
  readonly isWanted: () => boolean;
}

interface VerifySellDepositParts {
  readonly repository: Pick<RampRepository, 'order'>;
  readonly clock: { elapsed(): number };
}

/** Waits until MoonPay asks for the coins of a sale, and checks what it asks for. */
export class VerifySellDeposit {
  readonly #parts: VerifySellDepositParts;

  constructor(parts: VerifySellDepositParts) {
    this.#parts = parts;
  }

  async call(sale: VerifySellDepositParams): Promise<Result<VerifiedSellDeposit>> {
    const { clock, repository } = this.#parts;
    const deadline = clock.elapsed() + limitMs;
    for (;;) {
      const answer = await repository.order(sale.record.externalTransactionId, 'sell');
      if (!answer.ok) {
        AppLogger.w(`Ramp: deposit poll failed: ${answer.failure.message}`);
      }
      // A failed request and an order not known yet both become null here, and so lead to another
      // round.
      const deposit = answer.ok && answer.value ? await depositOf(answer.value, sale) : null;
      // A failed check is an object too, so it is returned like a good one and isn't asked for
      // again.
      if (deposit) {
        return deposit;
      }
      // Comes after the answer, so a deposit that arrives with the last request still counts.
      // Giving up early ends in the same failure as running out of time.
      if (clock.elapsed() >= deadline || !sale.isWanted()) {
        return fail(new RampDepositTimeoutFailure());
      }
      await delay(pollMs);
    }
  }
}

export const verifySellDepositToken = token<VerifySellDeposit>('VerifySellDeposit');

/** Null: MoonPay doesn't say yet where it wants the coins. */
async function depositOf(
  order: RampOrder,
  { record, ...sale }: VerifySellDepositParams,
): Promise<Result<VerifiedSellDeposit> | null> {
  const { deposit, depositHash, state } = order;
  // Goes before the state, which may still say `awaitingDeposit` when a deposit is already there;
  // going on would pay the sale twice.
  if (depositHash !== null) {
    const message = 'MoonPay has already received a deposit for this sell';
    return fail(new RampOrderClosedFailure(message, state));
  }
  if (state !== 'awaitingDeposit') {
    return fail(new RampOrderClosedFailure('The sell is no longer waiting for a deposit', state));
  }
  // No deposit passes through as null, meaning "ask again". The amount and code come from the
  // saved record.
  return deposit && checkSellDeposit({ ...sale, amount: record.amount, code: record.code }, order);
}

/*
 * Builds the exception for an amount that breaks the rent minimum, worded for the sender's
 * remainder or for a new account's first payment.
 */
import { RentMinimumException, type RentMinimumSide } from '../../../error/rent_minimum';

export function rentRefusal(side: RentMinimumSide, minimum: bigint): RentMinimumException {
  const message =
    side === 'sender'
      ? `The send would leave less than the ${minimum} lamports an account must hold`
      : `A first payment to a new account must be at least ${minimum} lamports`;
  return new RentMinimumException(message, side, minimum);
}

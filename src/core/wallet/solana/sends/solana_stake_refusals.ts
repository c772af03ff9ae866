/*
 * Turns an error from the network into the exception that people see for a step of a stake.
 * `solanaStakeRefusal` first reads the failing instruction in the light of the action, then looks
 * at code 16, then at errors of the transaction as a whole, and ends with a general text. It
 * returns the exception and leaves the throwing to its caller.
 */
import { StakeRefusedException } from '../../../error/stake_refused';
import {
  InsufficientFundsException,
  OutdatedTransactionException,
  TransactionException,
} from '../../../error/transaction_errors';
import { instructionErrorIn, solanaErrorKindOf, solanaErrorText } from '../solana_error_kind';
import { rentRefusal } from './rent_refusal';
import type { SolanaStakeAction, SolanaStakeOpening } from './solana_stake_action';

/** Where the first instruction stands after the two that set the price. */
const first = 2;

export function notEnoughToStake(): InsufficientFundsException {
  return new InsufficientFundsException('Not enough SOL for this stake, its account deposit and the fee');
}

export function notEnoughForFee(): InsufficientFundsException {
  return new InsufficientFundsException('Not enough SOL for the network fee');
}

export function cannotPayFees(): TransactionException {
  return new TransactionException('This Solana account can no longer pay fees');
}

/** What people are told when the network has something against a step of a stake. */
export function solanaStakeRefusal(
  error: unknown,
  action: SolanaStakeAction,
  rentMinimum: bigint | null,
): TransactionException {
  // The action has to be known before a code can be read: 1 means too little SOL at the first
  // place of an opening, but a lock on a withdrawal.
  const refusal = action.kind === 'stake' ? openingRefusal(error, action) : changeRefusal(error, action.kind);
  if (refusal) {
    return refusal;
  }
  // Read the same way for each action and at whatever place it turns up.
  if (instructionErrorIn(error)?.code === 16) {
    return new StakeRefusedException("The network is paying out the epoch's rewards", 'rewardsPaying');
  }
  const kind = solanaErrorKindOf(error);
  if (kind === 'insufficientFundsForFee') {
    return notEnoughForFee();
  }
  // Without a known rent minimum there is no amount to name, so the general text below is used.
  if (kind === 'senderBelowRent' && rentMinimum !== null) {
    return rentRefusal('sender', rentMinimum);
  }
  return kind === 'accountCannotPayFees'
    ? cannotPayFees()
    : new TransactionException(`The Solana network refused the stake: ${solanaErrorText(error)}`);
}

/** Opening an account that holds something already takes one instruction more. */
function openingRefusal(
  error: unknown,
  { funded, minimum }: SolanaStakeOpening,
): TransactionException | null {
  // When no instruction is to blame, both stay undefined and none of the comparisons below holds.
  const { code, position } = instructionErrorIn(error) ?? {};
  // 3 for a funded account and 2 otherwise, so the check for the minimum, two places on, looks at
  // 5 or 4.
  const opened = funded ? first + 1 : first;
  if (position === opened && code === 0) {
    return new OutdatedTransactionException('The stake account address was taken meanwhile');
  }
  // This place is the same whether or not the account is funded, hence `first` and not `opened`.
  if (position === first && code === 1) {
    return notEnoughToStake();
  }
  return position === opened + 2 && code === 12
    ? new StakeRefusedException("The stake is under the network's minimum", 'belowMinimum', minimum)
    : null;
}

/**
 * The place of the instruction isn't looked at here; the action and the code or reason decide.
 */
function changeRefusal(error: unknown, kind: 'unstake' | 'withdraw'): TransactionException | null {
  const { code, reason } = instructionErrorIn(error) ?? {};
  if (kind === 'unstake') {
    return code === 2 ? new StakeRefusedException('The stake is already unstaking', 'notNow') : null;
  }
  if (code === 1) {
    return new StakeRefusedException('The stake is locked', 'locked');
  }
  // This one comes as a named reason, as in `[2, 'InsufficientFunds']`, and not as a number.
  return reason === 'InsufficientFunds'
    ? new StakeRefusedException("The stake can't be withdrawn yet", 'notNow')
    : null;
}

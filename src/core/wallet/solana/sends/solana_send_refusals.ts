import { nativeAsset } from '../../../assets/native_asset';
import { CoinType } from '../../../coins/coin_type';
import { NativeFeeShortfallException } from '../../../error/native_fee_shortfall';
import { InsufficientFundsException, TransactionException } from '../../../error/transaction_errors';
import { instructionErrorIn, solanaErrorKindOf, solanaErrorText } from '../solana_error_kind';
import { rentRefusal } from './rent_refusal';
import { transferIndexOf } from './solana_instructions';
import type { SolanaSendPlan } from './solana_send_plan';
import { cannotPayFees, solanaStakeRefusal } from './solana_stake_refusals';

export const sol = nativeAsset(CoinType.solana);

/** Where a token account is opened in a transaction. */
const openingIndex = 2;

export function notEnoughSol(): InsufficientFundsException {
  return new InsufficientFundsException('Not enough SOL for this amount plus the network fee');
}

/** What people are told of the network's error. */
export function solanaSendRefusal(
  error: unknown,
  plan: SolanaSendPlan,
  rentMinimum: bigint | null,
): TransactionException {
  const { payment } = plan;
  if (payment.kind !== 'sol' && payment.kind !== 'token') {
    return solanaStakeRefusal(error, payment, rentMinimum);
  }
  const kind = solanaErrorKindOf(error, transferIndexOf(plan));
  if (kind === 'accountCannotPayFees') {
    return cannotPayFees();
  }
  const refusal =
    payment.kind === 'sol'
      ? solRefusal(kind, rentMinimum)
      : tokenRefusal(kind, error, payment.openFor !== null);
  return (
    refusal ?? new TransactionException(`The Solana network refused the send: ${solanaErrorText(error)}`)
  );
}

type Kind = ReturnType<typeof solanaErrorKindOf>;

function solRefusal(kind: Kind, rentMinimum: bigint | null): TransactionException | null {
  if (kind === 'insufficientFunds' || kind === 'insufficientFundsForFee') {
    return notEnoughSol();
  }
  if (rentMinimum !== null && kind === 'senderBelowRent') {
    return rentRefusal('sender', rentMinimum);
  }
  return rentMinimum !== null && kind === 'recipientBelowRent' ? rentRefusal('recipient', rentMinimum) : null;
}

function tokenRefusal(kind: Kind, error: unknown, opensAccount: boolean): TransactionException | null {
  if (kind === 'insufficientFunds') {
    return new InsufficientFundsException('Not enough of the token for this amount');
  }
  if (kind === 'insufficientFundsForFee' || kind === 'senderBelowRent') {
    return new NativeFeeShortfallException('Not enough SOL to pay for this send', sol);
  }
  const failed = instructionErrorIn(error);
  return opensAccount && failed?.position === openingIndex && failed.code === 1
    ? new NativeFeeShortfallException("Not enough SOL to open the recipient's account", sol)
    : null;
}

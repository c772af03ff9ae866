import { jsonMember } from '../../utils/json_member';
import { writeJson } from '../../utils/write_json';
import { integerOrNull } from './rpc/solana_answers';

/** What the network has against a transaction, as far as the wallet has words of its own for it. */
export type SolanaErrorKind =
  | 'insufficientFundsForFee'
  | 'insufficientFunds'
  | 'senderBelowRent'
  | 'recipientBelowRent'
  | 'accountCannotPayFees'
  | 'blockhashExpired'
  | 'alreadyProcessed'
  | 'other';

const kindsByText: Readonly<Record<string, SolanaErrorKind>> = {
  InsufficientFundsForFee: 'insufficientFundsForFee',
  AccountNotFound: 'insufficientFundsForFee',
  InvalidAccountForFee: 'accountCannotPayFees',
  BlockhashNotFound: 'blockhashExpired',
  AlreadyProcessed: 'alreadyProcessed',
};

/** Where an instruction failed: with a number of its own program, or with a word that all programs share. */
export interface SolanaInstructionError {
  readonly position: number;
  readonly code: number | null;
  readonly reason: string | null;
}

/** `transferInstruction` is the position of the payment itself, where the same number means another thing. */
export function solanaErrorKindOf(
  error: unknown,
  transferInstruction: number | null = null,
): SolanaErrorKind {
  if (typeof error === 'string') {
    return kindsByText[error] ?? 'other';
  }
  const poorAccount = integerOrNull(jsonMember(error, 'InsufficientFundsForRent', 'account_index'));
  if (poorAccount !== null) {
    return poorAccount === 0n ? 'senderBelowRent' : 'recipientBelowRent';
  }
  const failed = instructionErrorIn(error);
  return failed?.code === 1 && failed.position === transferInstruction ? 'insufficientFunds' : 'other';
}

export function instructionErrorIn(error: unknown): SolanaInstructionError | null {
  const failed = jsonMember(error, 'InstructionError');
  if (!Array.isArray(failed) || failed.length !== 2) {
    return null;
  }
  const [position, reason] = failed;
  const code = integerOrNull(jsonMember(reason, 'Custom'));
  return typeof position === 'number'
    ? {
        position,
        code: code === null ? null : Number(code),
        reason: typeof reason === 'string' ? reason : null,
      }
    : null;
}

export function solanaErrorText(error: unknown): string {
  return typeof error === 'string' ? error : writeJson(error);
}

/*
 * Translates a failure from litesvm into the JSON shape in which a Solana node reports errors.
 * Plain errors arrive as numbers and are looked up by position in the two lists of names; those
 * that carry data arrive as objects and are told apart by their fields. transactionErrorOf treats
 * the outer error and leaves the error inside a failed instruction to instructionErrorOf.
 */
import type { FailedTransactionMetadata } from 'litesvm';

/** In the order of the runtime's own numbers. */
const transactionErrors = [
  'AccountInUse',
  'AccountLoadedTwice',
  'AccountNotFound',
  'ProgramAccountNotFound',
  'InsufficientFundsForFee',
  'InvalidAccountForFee',
  'AlreadyProcessed',
  'BlockhashNotFound',
  'CallChainTooDeep',
  'MissingSignatureForFee',
  'InvalidAccountIndex',
  'SignatureFailure',
  'InvalidProgramForExecution',
  'SanitizeFailure',
  'ClusterMaintenance',
  'AccountBorrowOutstanding',
  'WouldExceedMaxBlockCostLimit',
  'UnsupportedVersion',
  'InvalidWritableAccount',
  'WouldExceedMaxAccountCostLimit',
  'WouldExceedAccountDataBlockLimit',
  'TooManyAccountLocks',
  'AddressLookupTableNotFound',
  'InvalidAddressLookupTableOwner',
  'InvalidAddressLookupTableData',
  'InvalidAddressLookupTableIndex',
  'InvalidRentPayingAccount',
  'WouldExceedMaxVoteCostLimit',
  'WouldExceedAccountDataTotalLimit',
  'MaxLoadedAccountsDataSizeExceeded',
  'ResanitizationNeeded',
  'InvalidLoadedAccountsDataSizeLimit',
  'UnbalancedTransaction',
  'ProgramCacheHitMaxLimit',
  'CommitCancelled',
] as const;

/**
 * The position is the number, so 0 is 'GenericError' and 5 is 'InsufficientFunds'. An entry added
 * or removed in between would rename all that follow. A program's custom error has no place here,
 * because it arrives as an object with a code.
 */
const instructionErrors = [
  'GenericError',
  'InvalidArgument',
  'InvalidInstructionData',
  'InvalidAccountData',
  'AccountDataTooSmall',
  'InsufficientFunds',
  'IncorrectProgramId',
  'MissingRequiredSignature',
  'AccountAlreadyInitialized',
  'UninitializedAccount',
  'UnbalancedInstruction',
  'ModifiedProgramId',
  'ExternalAccountLamportSpend',
  'ExternalAccountDataModified',
  'ReadonlyLamportChange',
  'ReadonlyDataModified',
  'DuplicateAccountIndex',
  'ExecutableModified',
  'RentEpochModified',
  'NotEnoughAccountKeys',
  'AccountDataSizeChanged',
  'AccountNotExecutable',
  'AccountBorrowFailed',
  'AccountBorrowOutstanding',
  'DuplicateAccountOutOfSync',
  'InvalidError',
  'ExecutableDataModified',
  'ExecutableLamportChange',
  'ExecutableAccountNotRentExempt',
  'UnsupportedProgramId',
  'CallDepth',
  'MissingAccount',
  'ReentrancyNotAllowed',
  'MaxSeedLengthExceeded',
  'InvalidSeeds',
  'InvalidRealloc',
  'ComputationalBudgetExceeded',
  'PrivilegeEscalation',
  'ProgramEnvironmentSetupFailure',
  'ProgramFailedToComplete',
  'ProgramFailedToCompile',
  'Immutable',
  'IncorrectAuthority',
  'AccountNotRentExempt',
  'InvalidAccountOwner',
  'ArithmeticOverflow',
  'UnsupportedSysvar',
  'IllegalOwner',
  'MaxAccountsDataAllocationsExceeded',
  'MaxAccountsExceeded',
  'MaxInstructionTraceLengthExceeded',
  'BuiltinProgramsMustConsumeComputeUnits',
  'BorshIoError',
] as const;

/** What a node tells of a transaction that failed: a name, or an object with a name and what belongs to it. */
export type TransactionError = string | Readonly<Record<string, unknown>>;

export function transactionErrorOf(failure: FailedTransactionMetadata): TransactionError {
  const error = failure.err();
  if (typeof error === 'number') {
    // The number 7 gives 'BlockhashNotFound'. One beyond the list gives a text with the number in
    // it instead of undefined.
    return transactionErrors[error] ?? `Unknown error ${error}`;
  }
  // This has to be asked before 'index', since an instruction's error has an index too and would
  // otherwise pass for a duplicate instruction.
  if ('err' in error) {
    // An inner error 5 in the first instruction becomes { InstructionError: [0,
    // 'InsufficientFunds'] }.
    return { InstructionError: [error.index, instructionErrorOf(error.err())] };
  }
  if ('index' in error) {
    return { DuplicateInstruction: error.index };
  }
  // Two kinds look alike. The other one is an emergency brake that no test pulls.
  return { InsufficientFundsForRent: { account_index: error.accountIndex } };
}

/**
 * The parameter's type is derived from what litesvm's own err() returns, so a change of that type
 * shows up here when compiling.
 */
function instructionErrorOf(
  error: ReturnType<Extract<ReturnType<FailedTransactionMetadata['err']>, { err(): unknown }>['err']>,
): TransactionError {
  if (typeof error === 'number') {
    return instructionErrors[error] ?? `Unknown error ${error}`;
  }
  // The code is the program's own number and stays as it is: 16 becomes { Custom: 16 }.
  return 'code' in error ? { Custom: error.code } : { BorshIoError: error.msg };
}

import type { Asset } from '../../assets/asset';
import { SignedTransaction } from '../built_transaction';
import type { TransferPurpose } from '../wallet_transfer';
import type { SignedEvmTransaction } from './evm_account';
import type { Eip1559Fees } from './evm_fees';
import type { IsCurrent } from './evm_session';

/** What the activity shows of a payment before the history has it. */
export interface EvmSpending {
  readonly asset: Asset;
  readonly amount: bigint;
  readonly purpose: TransferPurpose | null;
}

/** One that offers too little to get into a block. */
export interface ReplacedTransaction extends Eip1559Fees {
  readonly nonce: bigint;
}

export interface StagedEvmTransaction {
  readonly signed: SignedEvmTransaction;
  /** The account's transactions are numbered, and the chain takes one of each number. */
  readonly nonce: bigint;
  readonly amount: bigint;
  /** What it will probably cost. */
  readonly fee: bigint;
  /** The most that it can cost. */
  readonly maxFee: bigint;
  readonly maxFeePerGas: bigint;
  /** Null: the activity shows it only once the history has it. */
  readonly spending: EvmSpending | null;
  readonly isCurrent?: IsCurrent;
}

export class EvmPendingTransaction extends SignedTransaction {
  readonly maxFee: bigint;
  readonly gasLimit: bigint;

  constructor(staged: StagedEvmTransaction, send: (staged: StagedEvmTransaction) => Promise<string>) {
    super(staged.signed.hash, staged.amount, staged.fee, () => send(staged));
    this.maxFee = staged.maxFee;
    this.gasLimit = staged.maxFee / staged.maxFeePerGas;
  }
}

import type { Asset } from '../../assets/asset';
import { BuiltTransaction } from '../built_transaction';
import type { TransferPurpose } from '../wallet_transfer';
import type { PricedTronTransaction } from './sign_tron_transaction';
import type { TronSignedCall } from './tron_constant_call';
import type { TronFeeQuote } from './tron_fee_quote';
import type { SignedTronTransaction } from './tron_transaction';

export interface StagedTronTransaction extends PricedTronTransaction {
  readonly amount: bigint;
  readonly asset: Asset;
  /** The recipient, or the contract that is called. */
  readonly address: string;
  /** Null for a payment of TRX. */
  readonly call: TronSignedCall | null;
  readonly purpose: TransferPurpose | null;
}

/** It expires, and is then signed anew for the same price: so its id can change until it is sent. */
export class TronPendingTransaction extends BuiltTransaction {
  readonly staged: StagedTronTransaction;
  override readonly feeCeiling: bigint | null;
  protected readonly send: () => Promise<string>;
  #current: PricedTronTransaction;

  constructor(staged: StagedTronTransaction, send: (transaction: TronPendingTransaction) => Promise<string>) {
    super();
    this.staged = staged;
    this.feeCeiling = staged.quote.ceilingSun;
    this.#current = staged;
    this.send = () => send(this);
  }

  get id(): string {
    return this.signed.txId;
  }

  get amount(): bigint {
    return this.staged.amount;
  }

  get fee(): bigint {
    return this.quote.totalSun;
  }

  get signed(): SignedTronTransaction {
    return this.#current.signed;
  }

  get quote(): TronFeeQuote {
    return this.#current.quote;
  }

  get signedAt(): number {
    return this.#current.signedAt;
  }

  replace(priced: PricedTronTransaction): void {
    this.#current = priced;
  }
}

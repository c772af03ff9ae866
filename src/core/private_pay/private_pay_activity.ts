import type { WalletTransfer } from '../wallet/wallet_transfer';

/** What a private payment has delivered, in words. Null while that isn't known. */
export interface PrivatePayActivity {
  /** "25 USDT on TRON" */
  readonly detail: string | null;
  /** The note that such a payment leaves on its transaction. */
  readonly note: string | null;
}

/** The private payment that the transfer has paid for. There are none in this version. */
export function privatePayActivityFor(_transfer: WalletTransfer): PrivatePayActivity | null {
  return null;
}

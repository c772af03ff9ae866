import { Value } from '#/toolkit/value';
import type { WalletTransfer } from './wallet_transfer';

/** For wallets that give all their transfers at once. */
export class TransactionHistory extends Value<{ transfers: readonly WalletTransfer[] }> {}

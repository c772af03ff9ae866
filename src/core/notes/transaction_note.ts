import { Value } from '#/toolkit/value';

/** What the user has noted about a transaction, for each wallet that it belongs to. */
export class TransactionNote extends Value<{
  readonly walletId: string;
  readonly txId: string;
  readonly note: string;
  readonly updatedAt: Date;
}> {}

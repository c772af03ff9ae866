import type { Failure } from '#/core/error/failures';
import type { CoHolderNote } from '#/core/shared_notes/co_holder_notes';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { Value } from '#/toolkit/value';

export class TransactionDetailState extends Value<{
  readonly status: 'loading' | 'ready';
  readonly transfer: WalletTransfer | null;
  readonly note: string | null;
  /** Also while it is being deleted. */
  readonly isSavingNote: boolean;
  /** Of the last save or deletion. */
  readonly failure: Failure | null;
  /** Newest first. */
  readonly coHolderNotes: readonly CoHolderNote[];
  readonly sharedNotesEnabled: boolean;
}> {
  get hasNote(): boolean {
    return this.note !== null && this.note !== '';
  }
}

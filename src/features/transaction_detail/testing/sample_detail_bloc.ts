/*
 * Builds a detail bloc on services that answer with fixed values, so that the gallery can show its
 * states without a database or a session.
 */
import { ok } from '#/core/error/result';
import { TransactionNote } from '#/core/notes/transaction_note';
import type { CoHolderNote } from '#/core/shared_notes/co_holder_notes';
import type { WalletTransfer } from '#/core/wallet/wallet_transfer';
import { delay } from '#/toolkit/timers';
import { TransactionDetailBloc } from '../presentation/transaction_detail_bloc';

interface Noted {
  readonly note?: string;
  readonly others?: readonly CoHolderNote[];
}

/** For the gallery: it saves slowly and keeps nothing. */
export function sampleDetailBloc(
  transfer: WalletTransfer | null,
  { note = '', others = [] }: Noted = {},
): TransactionDetailBloc {
  const txId = transfer?.txId ?? '';
  // Takes a second and then succeeds, long enough to see the buttons disabled.
  const write = async () => {
    await delay(1_000);
    return ok();
  };
  return new TransactionDetailBloc(
    { txId, transfer },
    {
      getNote: {
        // A missing note arrives as one with an empty text, not as null.
        call: async () => ok(new TransactionNote({ txId, walletId: '', note, updatedAt: new Date() })),
      },
      saveNote: { call: write },
      deleteNote: { call: write },
      getCachedTransfer: { call: async () => ok(null) },
      sharedNotes: {
        // Sharing counts as on exactly when there are notes of others; without them the card calls
        // the note private.
        isEnabledForSession: () => others.length > 0,
        coHolderNotesFor: async () => others,
      },
    },
  );
}

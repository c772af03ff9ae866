/*
 * Gathers what a search in the history can match besides the transfers themselves: notes,
 * recipients and the contact labels of those recipients. An effect loads notes and recipients from
 * their stores into state, and a memo joins the recipients with the contact book into one object.
 * That object keeps its identity until one of its sources changes.
 */
import { useEffect, useMemo, useState } from 'react';
import type { SentRecipient } from '#/core/database/sent_recipient';
import { sentRecipientsDataSourceToken } from '#/core/database/sent_recipients_data_source';
import { notesLocalDataSourceToken } from '#/core/notes/notes_local_data_source';
import { restoredDataToken } from '#/core/storage/restored_data';
import { contactsCubitToken } from '#/features/contacts/presentation/contacts_cubit';
import { sl } from '#/toolkit/locator';
import { useIsTopRoute } from '#/toolkit/navigation/use_route';
import { useBlocState } from '#/toolkit/use_bloc_state';
import { useListenable } from '#/toolkit/use_listenable';
import type { SearchTexts } from './history_view';

/** Read again whenever the user comes back to the page: the page above may have changed a note. */
export function useSearchTexts(walletId: string): SearchTexts {
  const [recipients, setRecipients] = useState<ReadonlyMap<string, SentRecipient>>(new Map());
  const [notes, setNotes] = useState<ReadonlyMap<string, string>>(new Map());
  const isOnTop = useIsTopRoute();
  const restores = useListenable(sl.get(restoredDataToken), ({ count }) => count);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a backup may have brought some.
  useEffect(() => {
    // Leaving the page also runs the effect, but only coming back reads.
    if (isOnTop) {
      // The two reads run side by side and each sets its own state, so one may show before the
      // other.
      void sl.get(sentRecipientsDataSourceToken).allForWallet(walletId).then(setRecipients);
      void sl.get(notesLocalDataSourceToken).allForWallet(walletId).then(setNotes);
    }
  }, [isOnTop, restores, walletId]);

  const book = sl.get(contactsCubitToken);
  // Subscribing is what makes labels follow a renamed contact: `labelFor` is asked of the book,
  // whose identity stays the same when its contacts change.
  const contacts = useBlocState(book, (state) => state.contacts);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the labels are made of the contacts.
  return useMemo(
    () => ({
      notes,
      recipients: new Map(
        [...recipients].map(([txId, { address, alias }]) => [
          txId,
          { recipientAddress: address, recipientAlias: alias, contactLabel: book.labelFor(address, alias) },
        ]),
      ),
    }),
    [notes, recipients, book, contacts],
  );
}

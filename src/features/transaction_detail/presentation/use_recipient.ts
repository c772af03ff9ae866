/*
 * Reads who was paid in a transaction from the local database and names them through the address
 * book. The read runs again only when the transaction id changes, while the name is worked out at
 * every render.
 */
import { useEffect, useState } from 'react';
import type { SentRecipient } from '#/core/database/sent_recipient';
import { sentRecipientsDataSourceToken } from '#/core/database/sent_recipients_data_source';
import { sessionWalletId } from '#/core/session/session_wallet_id';
import { walletSessionManagerToken } from '#/core/session/wallet_session_manager';
import { AppLogger } from '#/core/utils/logger';
import { contactsCubitToken } from '#/features/contacts/presentation/contacts_cubit';
import { sl } from '#/toolkit/locator';
import { useBlocState } from '#/toolkit/use_bloc_state';

/** How the address book calls the one whom we paid. Null for what came in, and while it isn't known. */
export function useRecipient(txId: string, isOutgoing: boolean): string | null {
  const [recipient, setRecipient] = useState<SentRecipient | null>(null);
  useEffect(() => {
    const walletId = sessionWalletId(sl.get(walletSessionManagerToken));
    // A failed read is only logged, as the page can do without the name.
    sl.get(sentRecipientsDataSourceToken)
      .recipientFor({ txId, walletId })
      .then(setRecipient, (error) => AppLogger.w(`Transaction: recipient not read: ${error}`));
  }, [txId]);
  const book = sl.get(contactsCubitToken);
  // The value isn't needed, but the subscription is: it renders again when the contacts change,
  // and labelFor then gives the new name.
  useBlocState(book, ({ contacts }) => contacts);
  return isOutgoing && recipient ? book.labelFor(recipient.address, recipient.alias) : null;
}

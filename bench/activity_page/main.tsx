import { createRoot } from 'react-dom/client';
import '#/app.css';
import { CoinType } from '#/core/coins/coin_type';
import { sampleContact } from '#/core/contacts/testing/sample_contacts';
import { ok } from '#/core/error/result';
import { startTheme } from '#/design_system/theme/start_theme';
import { ContactsCubit } from '#/features/contacts/presentation/contacts_cubit';
import { HistoryView, type SearchTexts } from '#/features/history/presentation/history_view';
import { initSampleAssets, sampleTransfers } from '#/features/history/testing/sample_activity';
import { sampleHistoryState } from '#/features/history/testing/sample_history_state';

/** The activity of a wallet that is much in use: 5,000 transfers, 500 contacts. */
const now = new Date();
const day = 24 * 60 * 60_000;
const kinds = sampleTransfers(CoinType.zano, now.getTime());
const transfers = Array.from({ length: 5_000 }, (_, index) => {
  const kind = kinds[index % kinds.length];
  if (!kind) {
    throw new Error('There are no samples');
  }
  const txId = `${index - (index % 2)}`.padStart(64, '0badc0de');
  return kind.copyWith({
    txId,
    amount: BigInt(index + 1) * 10n ** 9n,
    timestamp: new Date(now.getTime() - index * (day / 7)),
  });
});
const contacts = Array.from({ length: 500 }, (_, index) =>
  sampleContact(CoinType.zano, { id: `c_${index}`, name: `Contact ${index}`, address: `address ${index}` }),
);

const unused = () => Promise.reject(new Error('Not part of the measurement'));
const book = new ContactsCubit({
  listContacts: { call: async () => ok(contacts) },
  addContact: { call: unused },
  updateContact: { call: unused },
  removeContact: { call: unused },
});
await book.load();
const searchTexts: SearchTexts = {
  recipients: new Map(
    transfers.map(({ txId }, index) => {
      const address = `address ${index % 900}`;
      return [
        txId,
        { recipientAddress: address, recipientAlias: '', contactLabel: book.labelFor(address, '') },
      ];
    }),
  ),
  notes: new Map(transfers.filter((_, index) => index % 10 === 0).map(({ txId }) => [txId, `Rent ${txId}`])),
};
const state = sampleHistoryState(CoinType.zano, now).copyWith({ transfers });

initSampleAssets();
startTheme();
const container = document.getElementById('app');
if (container) {
  createRoot(container).render(
    <HistoryView
      coin={CoinType.zano}
      state={state}
      searchTexts={searchTexts}
      trouble={null}
      now={now}
      actions={{ retry() {}, refresh: async () => {}, loadOlder() {}, open() {}, receive() {} }}
    />,
  );
}

/*
 * Checks how contacts are labelled and found, and how the shared book behaves when reads overlap
 * or changes fail. The use cases are replaced by small functions: reading is up to the test, while
 * the three kinds of change always fail. Tests that need contacts in the book load them through
 * the real cubit, so its index is exercised as well.
 */
import { expect, test, vi } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import type { Contact } from '#/core/contacts/contact';
import { contactSubtitle, contactTitle, sendTargetFor } from '#/core/contacts/contact_labels';
import { knownRecipient } from '#/core/contacts/known_recipient';
import { sampleAddresses, sampleContact } from '#/core/contacts/testing/sample_contacts';
import { CacheFailure, ValidationFailure } from '#/core/error/failures';
import { fail, ok, type Result } from '#/core/error/result';
import { ContactsCubit } from './contacts_cubit';

const { zano, bitcoin, bitcoinCash } = CoinType;
/**
 * The sample Zano address as labels shorten it: six characters, an ellipsis, six characters.
 */
const short = 'ZxBvJD…nrMTBp';

function bookOf(list: () => Promise<Result<readonly Contact[]>>) {
  // Technical text that must not reach the user. The last test expects a general sentence in its
  // place.
  const unwritten = 'Failed to write contacts: FileSystemError: EISDIR at /home/bob/contacts.json';
  return new ContactsCubit({
    listContacts: { call: list },
    addContact: {
      call: async () => fail(new ValidationFailure('That contact is already saved.', 'contact')),
    },
    updateContact: { call: async () => fail(new CacheFailure(unwritten)) },
    removeContact: { call: async () => fail(new CacheFailure('disk')) },
  });
}

async function loadedBook(...contacts: Contact[]) {
  const book = bookOf(async () => ok(contacts));
  await book.load();
  return book;
}

test.each<[Partial<Contact>, string, string, string, string]>([
  [{ name: 'Ann', alias: 'ann1' }, 'Ann', `@ann1 (${short})`, 'Ann @ann1', '@ann1'],
  [{ name: 'Ann' }, 'Ann', short, 'Ann', sampleAddresses.zano],
  [{ name: '', alias: 'ann1' }, '@ann1', `@ann1 (${short})`, '@ann1', '@ann1'],
  [{ name: '' }, short, short, short, sampleAddresses.zano],
])('%o is called %s', async (given, title, subtitle, label, target) => {
  // The first row has both name and alias, so title, subtitle, label and target all differ. In the
  // last row, with neither, the short address serves as the first three, while the target stays
  // the full address.
  const contact = sampleContact(zano, given);
  expect([contactTitle(contact), contactSubtitle(contact), sendTargetFor(contact)]).toEqual([
    title,
    subtitle,
    target,
  ]);
  expect((await loadedBook(contact)).labelFor(contact.address, '')).toBe(label);
});

test('a counterparty has the name of the contact with its address, then that of its alias', async () => {
  // Has no address, so it can be found by its alias alone.
  const byAlias = sampleContact(zano, { id: '1', name: 'Ann', address: '', alias: 'ann1' });
  const byAddress = sampleContact(bitcoin, { id: '2', name: 'Bob' });
  // Has the same address as Bob and stands after him. Expecting "Bob" below also means that the
  // first of two twins wins.
  const twin = sampleContact(bitcoin, { id: '3', name: 'Later Bob' });
  const book = await loadedBook(byAlias, byAddress, twin);
  // Both contacts match here, one by address and one by alias, and the address decides.
  expect(book.labelFor(byAddress.address, '@ann1')).toBe('Bob');
  expect(book.labelFor('', '@ann1')).toBe('Ann @ann1');
  // Nobody in the book has this address or alias. What is left is the alias, then the short
  // address, and "Unknown" when both are empty.
  expect(book.labelFor(sampleAddresses.bitcoinCash, '@zoe')).toBe('@zoe');
  expect(book.labelFor(sampleAddresses.bitcoinCash, '')).toBe('qr6m7j…p8ekg2');
  // Twelve characters after the prefix are no more than the six and six that a short form keeps,
  // so the address is expected whole.
  expect(book.labelFor('bitcoincash:123456789012', '')).toBe('bitcoincash:123456789012');
  expect(book.labelFor('', '')).toBe('Unknown');
});

test('a recipient is known as a wallet of the coin, or as a contact of the coin', async () => {
  const contact = sampleContact(bitcoin, { name: 'Bob' });
  const contacts = await loadedBook(contact);
  const wallet = { receiveAddress: contact.address, displayName: 'Savings' };
  // The spaces around the address must not matter. `forCoin` gives the same wallets for any coin,
  // so the null coin below has to be turned down by `knownRecipient` itself.
  const known = (coin: CoinType | null, ...own: (typeof wallet)[]) =>
    knownRecipient(` ${contact.address} `, coin, { wallets: { forCoin: () => own as never }, contacts });
  expect(known(bitcoin, wallet)).toEqual({ contact: null, label: 'Savings' });
  expect(known(bitcoin)).toEqual({ contact, label: 'Bob' });
  expect(known(bitcoinCash)).toBeNull();
  expect(known(null, wallet)).toBeNull();
});

test('a book that is read late never shows in another profile', async () => {
  const reads: PromiseWithResolvers<Result<readonly Contact[]>>[] = [];
  // Each read waits for its own promise, so the test can let them finish in another order than
  // they began.
  const book = bookOf(() => {
    reads.push(Promise.withResolvers());
    return reads.at(-1)?.promise ?? Promise.reject();
  });
  const first = sampleContact(bitcoin, { name: 'of the first profile' });
  const second = sampleContact(bitcoin, { name: 'of the second' });
  void book.load();
  reads[0]?.resolve(ok([first]));
  await vi.waitFor(() => expect(book.state.contacts).toEqual([first]));

  // This load takes `reads[1]` and the reset takes `reads[2]`. The newer one is answered first, so
  // the older answer arrives last and would replace the second profile's contacts if it counted.
  const late = book.load();
  const reset = book.resetForProfile();
  // Checked before anything is awaited: the old contacts have to go at once, not when the new ones
  // arrive.
  expect(book.state.contacts).toEqual([]);
  reads[2]?.resolve(ok([second]));
  await reset;
  reads[1]?.resolve(ok([first]));
  await late;
  expect(book.state).toMatchObject({ contacts: [second], loading: false });
  // Both samples share one address, so finding the second means that the index was built again for
  // the new list.
  expect(book.findByAddress(first.address)).toBe(second);
});

test('a refused change says why, and a failed read keeps what was there', async () => {
  const contact = sampleContact(bitcoin);
  let answer: Result<readonly Contact[]> = ok([contact]);
  const book = bookOf(async () => answer);
  await book.load();
  // From here on reads fail too. A refused `add` or `update` doesn't read again, so the error
  // stays null, whereas `remove` reloads even after a failure and so sets it.
  answer = fail(new CacheFailure('disk'));
  expect(await book.add(contact)).toEqual(fail('That contact is already saved.'));
  expect(await book.update(contact.id, contact)).toEqual(
    fail("Your contact couldn't be saved. See whether this device has free space left, then try again."),
  );
  expect(book.state.error).toBeNull();
  await book.remove(contact);
  expect(book.state).toMatchObject({ contacts: [contact], loading: false });
  expect(book.state.error).not.toBeNull();
});

import { beforeEach, expect, test } from 'vitest';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { FileSystemError } from '#/platform/files/file_system';
import { FakePreferences } from '#/platform/preferences/fake_preferences';
import { CoinType } from '../coins/coin_type';
import { CacheFailure, ValidationFailure } from '../error/failures';
import type { Contact } from './contact';
import { AddContactParams, UpdateContactParams } from './contact_params';
import { ContactRepositoryImpl } from './contact_repository_impl';
import { ContactsFile, type ContactsLoss } from './contacts_file';
import { ContactsLocalDataSource } from './contacts_local_data_source';
import type { ContactDraft } from './normalize_contact_draft';
import { sampleAddresses, sampleContact } from './testing/sample_contacts';

const { zano, bitcoin, ethereum, bitcoinCash } = CoinType;
const path = '/support/contacts.json';

let files: FakeFileSystem;
let preferences: FakePreferences;
let filePath: string;
let losses: ContactsLoss[];
let now: number;
let source: ContactsLocalDataSource;
let repository: ContactRepositoryImpl;
beforeEach(() => {
  files = new FakeFileSystem();
  preferences = new FakePreferences();
  filePath = path;
  losses = [];
  now = 1000;
  startApp();
});

function startApp(): void {
  source = new ContactsLocalDataSource(() => {
    const ownPath = filePath;
    return new ContactsFile(
      files,
      async () => ownPath,
      preferences,
      (loss) => losses.push(loss),
    );
  });
  repository = new ContactRepositoryImpl(source, { now: () => now });
}

const draft = (coin: CoinType, given: Partial<ContactDraft> = {}): ContactDraft => ({
  name: '',
  address: sampleAddresses[coin.name],
  alias: '',
  coin,
  ...given,
});

async function add(contact: ContactDraft): Promise<Contact> {
  const result = await repository.add(new AddContactParams(contact));
  if (!result.ok) {
    throw new Error(result.failure.words);
  }
  return result.value;
}

async function names(): Promise<string[]> {
  const result = await repository.list();
  return result.ok
    ? result.value.map(({ name, dedupeKey }) => name || dedupeKey)
    : [`${result.failure.message}`];
}

test('the book is a file that lists contacts as they were added', async () => {
  const ann = await add(draft(zano, { name: ' Ann ', alias: ' @Ann1 ' }));
  const bob = await add(draft(bitcoin, { name: 'Bob' }));
  expect(ann.id).toMatch(/^c_[0-9a-f]{16}$/);
  now = 2000;
  const { id } = ann;
  const update = new UpdateContactParams({ ...draft(zano, { name: 'Zoe' }), id });
  const zoe = ann.copyWith({ name: 'Zoe', alias: '', updatedAt: 2000 });
  expect(await repository.update(update)).toEqual({ ok: true, value: zoe });
  expect(JSON.parse(await files.readText(path))).toEqual({
    version: 2,
    contacts: [
      {
        id,
        name: 'Zoe',
        address: sampleAddresses.zano,
        alias: '',
        createdAt: 1000,
        updatedAt: 2000,
        coin: 'zano',
      },
      bob.toJSON(),
    ],
  });
  startApp();
  expect(await repository.list()).toEqual({ ok: true, value: [bob, zoe] });
  expect(await repository.remove(id)).toEqual({ ok: true, value: true });
  expect(await repository.remove(id)).toEqual({ ok: true, value: false });
  expect(await names()).toEqual(['Bob']);
});

test('names come first, whatever their capitals, and then addresses', async () => {
  for (const [name, alias] of [
    ['', 'zed'],
    ['bob', 'a'],
    ['', 'abe'],
    ['Alice', 'b'],
    ['Élodie', 'c'],
  ] as const) {
    await add(draft(zano, { name, alias, address: '' }));
  }
  expect(await names()).toEqual(['Alice', 'bob', 'Élodie', 'abe', 'zed']);
});

test('every chain takes its own addresses, and no other', async () => {
  for (const coin of CoinType.values) {
    await add(draft(coin));
    for (const other of CoinType.values.filter((other) => other !== coin)) {
      const wrong = draft(coin, { address: sampleAddresses[other.name] });
      const failure = new ValidationFailure(`Invalid ${coin.displayName} address.`, 'address');
      expect(await repository.add(new AddContactParams(wrong))).toEqual({ ok: false, failure });
    }
  }
});

const cash = sampleAddresses.bitcoinCash;

test.each<[ContactDraft, Partial<ContactDraft>]>([
  [draft(bitcoinCash, { address: cash.slice(12).toUpperCase() }), { address: cash }],
  [draft(bitcoin, { address: sampleAddresses.bitcoin.toUpperCase() }), {}],
  [draft(zano, { name: ` ${'n'.repeat(81)}`, address: '', alias: '@ALICE' }), { alias: 'alice' }],
])('what is typed as %o is stored in its own form', async (typed, stored) => {
  const name = typed.name.trim().slice(0, 80);
  expect(await add(typed)).toMatchObject({ ...typed, name, ...stored });
});

test.each<[ContactDraft, string, string]>([
  [draft(zano, { alias: 'no spaces' }), 'Invalid alias (use a-z and 0-9, up to 25 characters).', 'alias'],
  [draft(bitcoin, { alias: 'alice' }), 'Aliases are Zano-only. A Bitcoin contact needs an address.', 'alias'],
  [draft(zano, { address: ' ', alias: '@' }), 'A contact needs an address or an alias.', 'contact'],
  [draft(zano, { address: sampleAddresses.zano.replace('Zx', 'iZ') }), 'Invalid Zano address.', 'address'],
  [draft(bitcoinCash, { address: cash.replace('qr', 'Qr') }), 'Invalid Bitcoin Cash address.', 'address'],
  [draft(bitcoinCash, { address: cash.replace(/2$/, '3') }), 'Invalid Bitcoin Cash address.', 'address'],
])('%o is refused', async (typed, message, field) => {
  const failure = new ValidationFailure(message, field);
  expect(await repository.add(new AddContactParams(typed))).toEqual({ ok: false, failure });
  expect(await files.exists(path)).toBe(false);
});

test('nobody is in the book twice', async () => {
  const refused = (message: string) => ({ ok: false, failure: new ValidationFailure(message, 'contact') });
  const first = await add(draft(ethereum, { name: 'Ann' }));
  await add(draft(ethereum, { address: sampleAddresses.ethereum.toLowerCase() }));
  const second = await add(draft(zano, { address: '', alias: 'ann' }));
  expect(await repository.add(new AddContactParams(draft(ethereum)))).toEqual(
    refused('That contact is already saved.'),
  );
  const update = (contact: ContactDraft, id: string) =>
    repository.update(new UpdateContactParams({ ...contact, id }));
  expect(await update(draft(ethereum), second.id)).toEqual(
    refused('Another contact already uses that address.'),
  );
  expect(await update(draft(ethereum), first.id)).toMatchObject({ ok: true });
  expect(await update(draft(ethereum), 'c_gone')).toEqual(refused('Contact not found.'));
});

test('an older or foreign file is read as far as it can be', async () => {
  const contacts = [
    { id: 'old', address: 'Zx', createdAt: 1.9 },
    { id: 'new', alias: 'a', coin: 'dogecoin', note: 1 },
    { id: 5, name: 'Carol', address: sampleAddresses.bitcoin },
    { id: 'mistyped', name: ['Dave'] },
    7,
  ];
  await files.writeText(path, JSON.stringify({ version: 7, contacts }));
  const result = await repository.list();
  expect(result.ok && result.value).toEqual([
    sampleContact(zano, { id: 'old', name: '', address: 'Zx', createdAt: 1, updatedAt: 0 }),
    sampleContact(zano, { id: 'new', name: '', address: '', alias: 'a', createdAt: 0, updatedAt: 0 }),
  ]);
  const bob = await add(draft(bitcoin));
  // What this version can't read, a later one may.
  expect(JSON.parse(await files.readText(path)).contacts).toEqual([...contacts, bob.toJSON()]);
  expect(await repository.remove('old')).toEqual({ ok: true, value: true });
  const zoe = await repository.update(
    new UpdateContactParams({ ...draft(bitcoin, { name: 'Zoe' }), id: bob.id }),
  );
  expect(JSON.parse(await files.readText(path)).contacts).toEqual([
    ...contacts.slice(1),
    zoe.ok && zoe.value.toJSON(),
  ]);
});

const bytesOf = (text: string) => new TextEncoder().encode(text);

test.each([
  ['another kind of JSON', bytesOf('[]')],
  ['no list in it', bytesOf('{"version":2}')],
  ['half of its text', bytesOf('{"contacts": [')],
  ['no text', Uint8Array.of(0xff, 0xfe)],
])('a file with %s is set aside before a new book begins', async (_, rubbish) => {
  await files.writeBytes(path, rubbish);
  await add(draft(bitcoin, { name: 'Bob' }));
  await files.writeBytes(path, rubbish);
  startApp();
  expect(await names()).toEqual([]);
  expect(losses).toEqual(['damaged', 'damaged']);
  expect(await files.readBytes(`${path}.corrupt`)).toEqual(rubbish);
  expect(await files.readBytes(`${path}.corrupt2`)).toEqual(rubbish);
});

test('a file that goes is missed once, if there was anybody in it', async () => {
  const lose = async () => {
    await files.delete(path);
    startApp();
    expect(await names()).toEqual([]);
    startApp();
    expect(await names()).toEqual([]);
  };
  const { id } = await add(draft(bitcoin, { name: 'Bob' }));
  const book = await files.readText(path);
  await lose();
  expect(losses).toEqual(['missing']);

  // One that was put back, as the book of an earlier version.
  await files.writeText(path, book);
  startApp();
  expect(await names()).toEqual(['Bob']);
  await lose();
  expect(losses).toEqual(['missing', 'missing']);

  await files.writeText(path, book);
  startApp();
  await repository.remove(id);
  await lose();
  expect(losses).toHaveLength(2);
});

test('a disk that fails costs no contact', async () => {
  await add(draft(bitcoin, { name: 'Bob' }));
  const before = await files.readText(path);
  const error = new FileSystemError('EIO', path, 'the disk fails');
  const failure = new CacheFailure('Failed to write contacts: FileSystemError: the disk fails');
  const refuse = (operation: string) => {
    files.fail = (asked) => (asked === operation ? error : null);
    return repository.add(new AddContactParams(draft(ethereum)));
  };
  expect(await refuse('writeText')).toEqual({ ok: false, failure });
  expect(await names()).toEqual(['Bob']);

  startApp();
  expect(await refuse('readText')).toEqual({ ok: false, failure });
  expect(await names()).toEqual(['Failed to list contacts: FileSystemError: the disk fails']);
  files.fail = () => null;
  expect(await names()).toEqual(['Bob']);
  expect(await files.readText(path)).toBe(before);
});

test('changes at the same time undo none of each other, and each ends in the book that it was made in', async () => {
  const changes = [bitcoin, ethereum, bitcoinCash].map((coin) => add(draft(coin, { name: coin.name })));
  filePath = '/support/decoy.json';
  await source.resetForProfile();
  expect(await names()).toEqual([]);
  await add(draft(zano, { name: 'decoy' }));
  await Promise.all(changes);
  expect(await names()).toEqual(['decoy']);

  filePath = path;
  await source.resetForProfile();
  expect(await names()).toEqual(['bitcoin', 'bitcoinCash', 'ethereum']);
});

/*
 * Checks which generations the tip resolver returns as branches, which it reports as unreadable,
 * and when it asks for a newer app. Each test writes a small history into a fake account, one line
 * per generation, and reads it through a catalog snapshot into a short summary. Trouble is either
 * built into the stored generation or raised by the account's `fail` when it is fetched.
 */
import { beforeEach, expect, test } from 'vitest';
import { secureRandom } from '../../crypto/secure_random';
import { AccountKeyset } from '../format/account_keyset';
import { BackupPayload } from '../format/backup_payload';
import { utf8Bytes } from '../format/utf8_bytes';
import { CloudStoreException } from '../transport/cloud_store_exception';
import { FakeCloudAccount } from './testing/fake_cloud_account';
import { newAccountReader } from './testing/new_account_reader';
import { putGeneration, putKeyset } from './testing/put_generation';

const keyset = AccountKeyset.generate('ks_1', 1, secureRandom);
/**
 * Never put into the account, so a generation sealed with it is reported as "missingKeyset".
 */
const lostKeyset = AccountKeyset.generate('ks_lost', 1, secureRandom);
/**
 * A required section in a schema version that this app can't read, which makes the generation
 * "blocked".
 */
const laterSection = new BackupPayload(
  new Map(),
  new Map([
    [
      'swaps',
      { descriptor: { name: 'swaps', schemaVersion: 2, required: true }, bytes: new Uint8Array([1]) },
    ],
  ]),
);

let account: FakeCloudAccount;
let phone: ReturnType<typeof newAccountReader>;
beforeEach(async () => {
  account = new FakeCloudAccount();
  phone = newAccountReader(account);
  await putKeyset(account, keyset);
});

type Fate = 'sound' | 'damaged' | 'newer' | 'blocked' | 'lost key' | 'for writer 3';

/** "c3 < a b: damaged" is the generation "c" with the counter 3 and the parents "a" and "b". */
async function put(line: string): Promise<void> {
  // "c3 < a b: damaged" splits into "c3 < a b" and "damaged", then into "c3" and "a b". For "a1"
  // the parents are an empty text, whose split gives one empty item that the filter below drops.
  const [history = '', fate = 'sound'] = line.split(': ') as [string, Fate?];
  const [name = '', parents = ''] = history.split(' < ');
  const id = name.slice(0, 1);
  await putGeneration(account, fate === 'lost key' ? lostKeyset : keyset, {
    id,
    lamport: Number(name.slice(1)),
    parents: parents.split(' ').filter(Boolean),
    payload: fate === 'blocked' ? laterSection : BackupPayload.empty,
    minWriterBuild: fate === 'for writer 3' ? 3 : 1,
  });
  const text = new TextDecoder().decode(account.objects.get(`generation ${id}`));
  // The first letter of the wrapped key becomes another one in any case: "A" turns into "B",
  // everything else into "A". For a fate other than "damaged" and "newer" both replacements put
  // back what was there, and the text stays equal.
  const changed = text
    .replace(/(?<="wrappedDataKey":")./, (letter) =>
      fate !== 'damaged' ? letter : letter === 'A' ? 'B' : 'A',
    )
    .replace('"formatVersion":1', `"formatVersion":${fate === 'newer' ? 2 : 1}`);
  if (changed !== text) {
    // Deleted first, because the account answers a put of other bytes under the same id with a
    // conflict. Putting it again, and not changing `objects`, gives the listing the digest of the
    // changed bytes.
    await account.deleteByStableId('generation', id);
    await account.putImmutable('generation', id, utf8Bytes(changed));
  }
}

async function resolve() {
  const { branches, needsNewerApp, unreadable } = await phone.tips.resolve(await phone.catalog.snapshot());
  return {
    branches: branches.map(({ header }) => header.generationId).join(' '),
    unreadable: unreadable
      .map(({ generationId, isTip, verdict }) => `${generationId} ${verdict}${isTip ? ' tip' : ''}`)
      .join(', '),
    needsNewerApp,
  };
}

// Branches are expected with the highest counter first and by id where counters are equal: b2, d3
// and c3 give "c d b".
test.each([
  { history: [], branches: '' },
  { history: ['a1', 'b2 < a'], branches: 'b' },
  { history: ['a1', 'b2 < a', 'd3 < a', 'c3 < a'], branches: 'c d b' },
  { history: ['a1', 'b2 < a: damaged'], branches: 'a', unreadable: 'b corrupt tip' },
  // What another branch builds upon is none of its own.
  { history: ['a1', 'b2 < a', 'c3 < a: damaged'], branches: 'b', unreadable: 'c corrupt tip' },
  { history: ['a1: damaged'], branches: '', unreadable: 'a corrupt tip' },
  { history: ['a1', 'b2 < a: lost key'], branches: 'a', unreadable: 'b missingKeyset tip' },
  {
    history: ['a1', 'b2 < a: blocked'],
    branches: 'a',
    unreadable: 'b blocked tip',
    needsNewerApp: 'a backup needs a newer app version (required section(s) need a newer app: swaps v2)',
  },
  {
    history: ['a1', 'b2 < a: newer'],
    branches: 'a',
    unreadable: 'b unsupported tip',
    needsNewerApp:
      'a backup written by a newer app version exists (generation requires reader v2, this app reads v1)',
  },
  {
    history: ['a1', 'b2 < a: for writer 3'],
    branches: 'b',
    needsNewerApp: 'generation requires writer build >= 3, this app is build 2',
  },
])('reads $history', async ({ branches, history, needsNewerApp = null, unreadable = '' }) => {
  for (const line of history) {
    await put(line);
  }
  const expected = { branches, unreadable, needsNewerApp };
  expect(await resolve()).toEqual(expected);
  // The second time with what the first one noted.
  phone = newAccountReader(account, phone);
  expect(await resolve()).toEqual(expected);
});

test.each([
  ['b', 'a', 'b unfetched tip'],
  ['a', 'b', 'a unfetched'],
])('it is told that %s is listed and not there yet', async (late, branches, unreadable) => {
  await put('a1');
  await put('b2 < a');
  // Only the fetch fails, so the listing still names the generation. If "b" is late, the resolver
  // falls back to "a". If "a" is late, "b" stays the branch and "a" is no tip, since "b" builds
  // upon it.
  account.fail = (call, id) =>
    call === 'fetch' && id === late ? new CloudStoreException('notFound', 'not whole yet') : null;
  expect(await resolve()).toEqual({ branches, unreadable, needsNewerApp: null });
});

test('what may be the newest state is waited for', async () => {
  await put('a1');
  await put('b2 < a');
  await put('c3 < b: damaged');
  const late = new Set(['c']);
  // Unlike "notFound", a download with other bytes makes the whole resolve fail, so that "b" is
  // not taken for the newest state while "c" is in doubt.
  account.fail = (call, id) =>
    call === 'fetch' && late.has(id) ? new CloudStoreException('corrupt', 'other bytes') : null;
  await expect(resolve()).rejects.toThrow(
    'download of c did not match its digest (download did not match its digest (attempt 1))',
  );
  // Behind one that can't be read, an older one counts as much.
  late.clear();
  // Taken while every fetch works, so the failure of "b" that follows can only be met by the
  // resolver.
  const snapshot = await phone.catalog.snapshot();
  late.add('b');
  await expect(phone.tips.resolve(snapshot)).rejects.toThrow(
    'download of b did not match its digest (attempt 1)',
  );
  late.clear();
  expect(await resolve()).toMatchObject({ branches: 'b' });
});

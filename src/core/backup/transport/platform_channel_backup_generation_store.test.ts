/*
 * Checks the store that reaches the cloud over a device channel, with a fake device that gives one
 * canned answer to whatever it is asked. Short names stand for the store's methods, so that the
 * tables can pair a call and an answer with the result or the `CloudStoreException` that must
 * follow. Other tests look at what is sent to the device, and at calls that must be refused before
 * anything is sent.
 */
import { expect, test } from 'vitest';
import { ChannelError } from '#/platform/channels/channels';
import { FakeChannels } from '#/platform/channels/fake_channels';
import type { BackupGenerationStore } from './backup_generation_store';
import { cloudStoreChannel } from './cloud_store_channel';
import { hasCloudStore } from './has_cloud_store';
import { PlatformChannelBackupGenerationStore } from './platform_channel_backup_generation_store';

const bytes = new TextEncoder().encode('abc');
/**
 * Belongs to the bytes above: an upload must carry it and a fetch is checked against it, so the
 * two have to change together.
 */
const digest = 'ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad';
const stored = { kind: 'generation', stableId: 'gen_a' };

/** The device gives each call the same answer, or throws it. */
function storeOver(answer: unknown, provider: 'icloud' | 'googleDrive' = 'icloud') {
  const channels = new FakeChannels();
  // An `Error` is thrown, as a refusal by the device. Anything else, null too, is returned as it
  // is.
  const reply = () => {
    if (answer instanceof Error) {
      throw answer;
    }
    return answer;
  };
  const names = ['authorize', 'accountStatus', 'put', 'list', 'fetch', 'delete', 'readHead', 'writeHead'];
  channels.methods.set(cloudStoreChannel, Object.fromEntries(names.map((name) => [name, reply])));
  return { channels, store: new PlatformChannelBackupGenerationStore(provider, channels, 'client') };
}

/**
 * `satisfies` checks the functions but keeps the literal keys, so `Call` is a union of these names
 * and a misspelt one in a table doesn't compile.
 */
const calls = {
  authorize: (store) => store.authorize(),
  status: (store) => store.accountStatus(),
  put: (store) => store.putImmutable('generation', 'gen_a', bytes, { twDigest: 'forged', twFormat: '1' }),
  list: (store) => store.listAll('generation'),
  fetch: (store) => store.fetchByStableId('generation', 'gen_a'),
  delete: (store) => store.deleteByStableId('generation', 'gen_a'),
  readHead: (store) => store.readHeadHint(),
  writeHead: (store) => store.writeHeadHint(bytes, null),
} satisfies Record<string, (store: BackupGenerationStore) => Promise<unknown>>;

type Call = keyof typeof calls;

test('an upload carries its digest, whatever its caller gives for one', async () => {
  const { channels, store } = storeOver({ ...stored, properties: { twDigest: digest } });
  const reference = await calls.put(store);
  // The reply gives neither size nor time, which become 0 and null. The digest is read from its
  // properties.
  expect(reference).toMatchObject({ ...stored, digest, sizeBytes: 0, serverModifiedAtMs: null });
  expect(`${reference}`).toBe('RemoteObjectRef(generation gen_a, 0 B, ba7816bf…)');
  // The device gets the digest of the bytes in place of `forged`, while `twFormat` goes through
  // unchanged.
  expect(channels.calls).toEqual([
    {
      channel: cloudStoreChannel,
      method: 'put',
      value: { ...stored, bytes, properties: { twFormat: '1', twDigest: digest } },
    },
  ]);
});

// Bytes without a digest are taken as they come, and a digest beside them counts before the one in
// `properties`. Fractions are cut off, 5.9 to 5. An unknown status becomes `couldNotDetermine`,
// and `available` without an account id doesn't make the account available.
test.each<[Call, unknown, object]>([
  ['put', stored, { digest: null }],
  ['fetch', { ...stored, bytes }, { bytes }],
  ['fetch', { ...stored, bytes, digest, properties: { twDigest: 'older' } }, { bytes }],
  ['list', [], []],
  [
    'list',
    [{ ...stored, sizeBytes: 5.9, serverModifiedAtMs: 7.2 }],
    [{ sizeBytes: 5, serverModifiedAtMs: 7 }],
  ],
  ['status', { provider: 'icloud', status: 'asleep' }, { status: 'couldNotDetermine', isAvailable: false }],
  ['status', { provider: 'icloud', status: 'available' }, { isAvailable: false }],
  ['authorize', { provider: 'icloud', status: 'available', accountId: 'ada' }, { isAvailable: true }],
  ['readHead', { tag: '5', value: bytes }, { tag: '5' }],
  ['writeHead', { tag: '6' }, { tag: '6' }],
])('%s: the answer %j is taken', async (call, answer, expected) => {
  expect(await calls[call](storeOver(answer).store)).toMatchObject(expected);
});

// `replace` changes just the first `b`, which is enough for the digest not to match. A blank
// message from the device gives way to one made from the code, while others are trimmed and get
// the code added. An unknown code such as `E7` becomes the kind `unknown` but stays readable in
// the message.
test.each<[Call, unknown, string, string]>([
  ['status', null, 'unknown', 'native accountStatus reply was null'],
  ['status', { provider: 'dropbox' }, 'unknown', 'account status without a provider'],
  ['status', { provider: 'drive' }, 'unknown', 'native reported drive, expected icloud'],
  [
    'put',
    { ...stored, digest: 'other' },
    'conflict',
    'immutable object gen_a already exists with different bytes',
  ],
  ['put', { ...stored, stableId: 'b' }, 'unknown', 'put returned generation b, expected generation gen_a'],
  ['list', null, 'incompleteListing', 'native list reply was null'],
  ['list', [7], 'unknown', 'native list item reply was number'],
  ['list', [{ kind: 'generation' }], 'unknown', 'listed object without a stable id'],
  ['list', [{ kind: 'photo', stableId: 'a' }], 'unknown', 'unknown remote object kind "photo"'],
  ['list', [{ kind: 'keyset', stableId: 'a' }], 'unknown', 'listing of generation returned a keyset'],
  ['fetch', stored, 'corrupt', 'fetch of gen_a returned no bytes'],
  [
    'fetch',
    { ...stored, bytes, digest: digest.replace('b', 'c') },
    'corrupt',
    'generation gen_a: 3 bytes do not match the digest recorded at upload',
  ],
  ['readHead', { tag: '5' }, 'unknown', 'readHead reply missing tag or value'],
  ['writeHead', { tag: '' }, 'unknown', 'writeHead reply missing tag'],
  ['delete', new ChannelError('quota', '  '), 'quota', 'provider error quota'],
  ['list', new ChannelError('not_found', ' gone '), 'notFound', 'gone (not_found)'],
  ['list', new ChannelError('E7', 'odd'), 'unknown', 'odd (E7)'],
])('%s: the answer %j is refused', async (call, answer, kind, message) => {
  await expect(calls[call](storeOver(answer).store)).rejects.toMatchObject({
    name: 'CloudStoreException',
    kind,
    message,
  });
});

test('a field of a wrong type is an error of its own', async () => {
  // Not a `CloudStoreException`, so code that handles just that type won't catch it.
  await expect(calls.list(storeOver([{ ...stored, sizeBytes: '5' }]).store)).rejects.toThrow(TypeError);
});

// 1500.7 is cut to 1500. Zero counts as no advice and gives null, as missing details do.
test.each([
  [{ retryAfterMs: 1500.7 }, 1500],
  [{ retryAfterMs: 0 }, null],
  [null, null],
])('a refusal with %j says when to try again', async (details, retryAfter) => {
  const { store } = storeOver(new ChannelError('throttled', 'busy', details));
  await expect(store.listAll('keyset')).rejects.toMatchObject({ kind: 'throttled', retryAfter });
});

test('Google Drive has no head slot, and needs a client id to sign in', async () => {
  const { channels, store } = storeOver(null, 'googleDrive');
  expect(await store.readHeadHint()).toBeNull();
  await expect(store.writeHeadHint(bytes, null)).rejects.toMatchObject({ kind: 'unsupported' });
  const unnamed = new PlatformChannelBackupGenerationStore('googleDrive', channels);
  await expect(unnamed.authorize()).rejects.toMatchObject({
    kind: 'notConfigured',
    message: expect.stringContaining('GOOGLE_SERVER_CLIENT_ID'),
  });
  await expect(store.putImmutable('keyset', '', bytes)).rejects.toThrow('empty stable id');
  // Both stores share these channels, so this covers them together: the head slot, the client id
  // and the empty id are all settled without asking the device.
  expect(channels.calls).toEqual([]);
});

test('a device without a cloud says so', async () => {
  // Nothing is registered, so the channel itself is missing. The store reports that as an
  // exception, while `hasCloudStore` turns it into false.
  const channels = new FakeChannels();
  const store = new PlatformChannelBackupGenerationStore('folder', channels);
  await expect(store.accountStatus()).rejects.toMatchObject({
    kind: 'unsupported',
    message: 'cloud store channel not available on this platform',
  });
  expect(await hasCloudStore(channels)).toBe(false);
});

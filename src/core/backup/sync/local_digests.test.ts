/*
 * Pins what the digests of the sections are made of, and what makes them differ. The collectors
 * are plain objects, since `collectLocalDigests` needs no more than a codec's name and `collect`.
 */
import { expect, test } from 'vitest';
import { FakeFileSystem } from '#/platform/files/fake_file_system';
import { CoinType } from '../../coins/coin_type';
import { WalletRecord } from '../../registry/wallet_record';
import type { JsonObject } from '../../utils/json_object';
import { BackupCrypto } from '../format/backup_crypto';
import { canonicalJsonBytes } from '../format/json/canonical_json';
import { SeedCoverage } from '../seeds/seed_coverage';
import { SeedCoverageStore } from '../seeds/seed_coverage_store';
import { changedSections, collectLocalDigests } from './local_digests';

test('a section has the digest of its canonical text', async () => {
  // The code under test joins the text member by member, while the expected digest is taken of the
  // whole map at once. These ids show a difference in escaping or order: by UTF-16 units '😀'
  // (0xD83D first) sorts before '～' (0xFF5E), by code points after it.
  const records = new Map<string, JsonObject>([
    ['～"\n', { b: [1], a: 'x' }],
    ['😀', {}],
    ['a', { n: 1 }],
  ]);
  const collectors = [{ codec: { name: 'contacts' }, collect: async () => records }];
  expect(await collectLocalDigests({ collectors }, null)).toEqual(
    new Map([['contacts', BackupCrypto.sha256Hex(canonicalJsonBytes(records))]]),
  );
});

test('names of wallets in the backup are news, as are deleted wallets', async () => {
  const coverage = new SeedCoverageStore(new FakeFileSystem(), '/support/cloud_backup');
  const known = new SeedCoverage({
    key: 'known',
    coin: 'zano',
    state: 'captured',
    fingerprint: 'fp1:a',
    updatedAtMs: 1,
  });
  await coverage.put(known);
  const wallet = (id: string) =>
    new WalletRecord({ id, coin: CoinType.zano, displayName: 'Savings', createdAt: 1 });
  const digestOf = async (...records: WalletRecord[]) =>
    (await collectLocalDigests({ collectors: [] }, null, { coverage, records })).get('wallets');

  const before = await digestOf(wallet('known'));
  // The wallet 'new' has no entry in the coverage, so it has no fingerprint and is left out of the
  // digest.
  expect(await digestOf(wallet('new'), wallet('known'))).toBe(before);
  const named = [{ displayName: 'Trips' }, { nameSetByUser: true }].map((change) =>
    digestOf(wallet('known').copyWith(change)),
  );
  await coverage.pruneTo([]);
  const digests = new Set([before, ...(await Promise.all(named)), await digestOf()]);
  // Four states: as before, renamed, name marked as set by the user, and no wallet left.
  expect(digests.size).toBe(4);
});

test('a section that is new, gone or different has changed', () => {
  const before = new Map(Object.entries({ same: '1', other: '1', gone: '1' }));
  const now = new Map(Object.entries({ same: '1', other: '2', added: '1' }));
  expect(changedSections(before, now)).toEqual(new Set(['other', 'gone', 'added']));
});

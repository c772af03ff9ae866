/*
 * Tests the gateway between decoys and the cloud backup against fakes for the backup service, the
 * decoy records and the duress service. The shared plan holds two decoy seeds, of which the fake
 * lets one be restored, so a result of 1 shows that the filter works. Two variables, the backup
 * status and whether the session is real, are read through closures, so a test can change them
 * after the gateway is built.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { BackupPayload } from '#/core/backup/format/backup_payload';
import { RecordVersion } from '#/core/backup/format/records/record_version';
import { decoySeedsSection } from '#/core/backup/format/sections/seeds_section';
import { seedRecord } from '#/core/backup/format/testing/seed_texts';
import { RestorePlan } from '#/core/backup/restore/restore_plan';
import { CloudBackupStatus } from '#/core/backup/sync/cloud_backup_status';
import { CoinType } from '#/core/coins/coin_type';
import { FakeClock } from '#/platform/clock/fake_clock';
import type { DecoyRestoreSpec } from '../domain/decoy_restore_spec';
import { CloudDecoyBackupGateway } from './cloud_decoy_backup_gateway';

const record = seedRecord('<ethereum>');
const other = seedRecord('<zano>');
const version = new RecordVersion(1, 'dev');
/**
 * Puts both records into an empty payload's decoy section, the place from which the plan gets its
 * decoy seeds.
 */
const seeds = decoySeedsSection.advance(
  BackupPayload.empty.sectionOrEmpty(decoySeedsSection),
  { records: [record, other], removals: new Set(), purge: false },
  version,
);
const plan = new RestorePlan({
  payload: BackupPayload.empty.withSection(decoySeedsSection.name, seeds),
  seeds: [],
  unknownSeeds: [],
  branches: [],
  unreadable: [],
  generationCount: 1,
  needsNewerApp: null,
});

let isReal: boolean;
let status: CloudBackupStatus;
/**
 * `restorable` names just the first record's fingerprint and ignores what it is asked, so the
 * second seed of the plan has to be dropped by the gateway.
 */
const decoys = {
  noteRestored: vi.fn(async () => {}),
  restorable: vi.fn(async (): Promise<ReadonlySet<string>> => new Set([record.fingerprint])),
  setSwitchedOn: vi.fn(async () => {}),
  status: async () => ({ switchedOn: true, pending: false, restorableCount: 1 }),
};
/**
 * Answers as if each wallet was made at its expected address. The wallet id is fixed, so the test
 * can look for it as the key of the recorded coverage.
 */
const restoreDecoys = vi.fn(async (specs: readonly DecoyRestoreSpec[]) =>
  specs.map((spec) => ({ spec, walletId: 'ethereum_9', address: spec.expectedAddress })),
);
let gateway: CloudDecoyBackupGateway;

// Calls are cleared before each test because the mocks are shared by the whole file, and the tests
// count calls.
beforeEach(() => {
  vi.clearAllMocks();
  isReal = true;
  status = CloudBackupStatus.disabled.copyWith({ enabled: true, provider: 'googleDrive' });
  gateway = new CloudDecoyBackupGateway({
    service: { planRestore: async () => plan, status: async () => status },
    decoys,
    duress: { restoreDecoys },
    isRealSession: () => isReal,
    clock: new FakeClock(5),
  });
});

test('decoys that are only in the backup come back, and count as backed up', async () => {
  expect(await gateway.view()).toMatchObject({ provider: 'googleDrive', restorable: 1 });
  expect(await gateway.restoreMissing()).toBe(1);
  const [specs = []] = restoreDecoys.mock.calls[0] ?? [];
  expect(specs).toMatchObject([{ coin: CoinType.ethereum, seed: record.secret.seed }]);
  expect(decoys.noteRestored).toHaveBeenCalledWith(
    expect.objectContaining({ key: 'ethereum_9', state: 'published', fingerprint: record.fingerprint }),
  );
  // With nothing restorable, the answer is 0 and the call count stays at 1: the duress service
  // isn't asked with an empty list.
  decoys.restorable.mockResolvedValueOnce(new Set());
  expect([await gateway.restoreFrom(plan), restoreDecoys.mock.calls.length]).toEqual([0, 1]);
});

test('there is nothing to see or to do in a decoy, and without a backup', async () => {
  status = CloudBackupStatus.disabled;
  expect(await gateway.view()).toBeNull();
  // The plan still holds seeds here, so the zeros come from the session check and not from a lack
  // of something to restore.
  isReal = false;
  await gateway.setSwitchedOn(false);
  expect([await gateway.view(), await gateway.restoreMissing(), await gateway.restoreFrom(plan)]).toEqual([
    null,
    0,
    0,
  ]);
  expect(decoys.setSwitchedOn).not.toHaveBeenCalled();
});

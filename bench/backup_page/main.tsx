import { sealFileBackupJob } from '#/core/backup/file/file_backup_job';
import { FileBackupKdfPolicy } from '#/core/backup/file/file_backup_kdf';
import { fileBackupSections } from '#/core/backup/file/file_backup_sections';
import { FileBackupService } from '#/core/backup/file/file_backup_service';
import { AccountKeyset } from '#/core/backup/format/account_keyset';
import { BackupPayload } from '#/core/backup/format/backup_payload';
import { RecordSet } from '#/core/backup/format/records/record_set';
import { RecordVersion } from '#/core/backup/format/records/record_version';
import { scopedId } from '#/core/backup/format/records/scoped_id';
import { sentRecipientsSection, txNotesSection } from '#/core/backup/format/sections/payment_sections';
import { SyncFailed } from '#/core/backup/sync/sync_outcome';
import { FakeCloudAccount } from '#/core/backup/sync/testing/fake_cloud_account';
import { MemoryCollector } from '#/core/backup/sync/testing/memory_collector';
import { newAccountReader } from '#/core/backup/sync/testing/new_account_reader';
import { newBackupPhone } from '#/core/backup/sync/testing/new_backup_phone';
import { putGeneration, putKeyset } from '#/core/backup/sync/testing/put_generation';
import { testHeader } from '#/core/backup/sync/testing/test_header';
import { secureRandom } from '#/core/crypto/secure_random';
import type { JsonObject } from '#/core/utils/json_object';
import type { BackgroundJobs } from '#/platform/jobs/background_jobs';

interface Measured {
  readonly took: number;
  readonly longest: number;
}

declare global {
  interface Window {
    /** Milliseconds that a new phone takes to read the account, and the longest time without a frame. */
    readAccount?: () => Promise<Measured>;
    /** The same for a backup file that is as large as it may be. */
    openLargeFile?: () => Promise<Measured>;
    /** The same for a phone with 6 MB of notes that publishes one more, and then looks for news. */
    backUpNotes?: () => Promise<{ readonly publish: Measured; readonly look: Measured }>;
  }
}

const password = 'correct horse';
const wallet = `fp1:${'a'.repeat(64)}`;
/** Sealed they have 40 KB. */
const notes = new Map<string, JsonObject>(
  Array.from({ length: 10 }, (_, txId) => [
    scopedId(wallet, `${txId}`),
    { wallet, txId: `${txId}`, text: 'Coffee and cake with friends. '.repeat(10), updatedAtMs: 0 },
  ]),
);

window.readAccount = async () => {
  const account = new FakeCloudAccount();
  const keyset = AccountKeyset.generate('ks_1', 1, secureRandom);
  await putKeyset(account, keyset);
  const payload = new BackupPayload(
    new Map([['tx_notes', new RecordSet(1).advance(notes, new RecordVersion(1, 'dev'))]]),
  );
  for (let i = 1; i <= 500; i += 1) {
    await putGeneration(account, keyset, {
      id: `gen_${i}`,
      lamport: i,
      parents: i > 1 ? [`gen_${i - 1}`] : [],
      payload,
    });
  }
  return measure(async () => {
    const plan = await newAccountReader(account).planner.plan();
    if (plan.branches.length !== 1) {
      throw new Error('the backup was not read');
    }
  });
};

window.openLargeFile = async () => {
  const many = new Map<string, JsonObject>(
    Array.from({ length: 46_000 }, (_, txId) => [
      scopedId(wallet, `${txId}`),
      { wallet, txId: `${txId}`, text: 'Coffee and cake with friends. '.repeat(10), updatedAtMs: 0 },
    ]),
  );
  const payload = new BackupPayload(
    new Map([['tx_notes', new RecordSet(1).advance(many, new RecordVersion(1, 'dev'))]]),
  );
  const { descriptors, plaintexts: sections } = await payload.toSealable(fileBackupSections);
  const header = { ...testHeader('gen_1'), sections: descriptors };
  const kdf = FileBackupKdfPolicy.newKdf(secureRandom);
  const bytes = await jobs.run(sealFileBackupJob, { password, kdf, header, sections });
  if (bytes.length < 30_000_000) {
    throw new Error(`the file has only ${bytes.length} bytes`);
  }
  const service = new FileBackupService({ jobs } as never);
  return measure(async () => {
    await service.open(bytes, password);
  });
};

window.backUpNotes = async () => {
  const scoped = (what: (txId: string) => JsonObject) =>
    new Map(Array.from({ length: 5_000 }, (_, txId) => [scopedId(wallet, `${txId}`), what(`${txId}`)]));
  const text = 'Coffee and cake with friends. '.repeat(18);
  const notes = scoped((txId) => ({ wallet, txId, text, updatedAtMs: 0 }));
  const recipients = scoped((txId) => ({ wallet, txId, address: 'a'.repeat(95), alias: '' }));
  const phone = newBackupPhone(new FakeCloudAccount(), 'phone', {
    stores: [
      new MemoryCollector(txNotesSection, notes),
      new MemoryCollector(sentRecipientsSection, recipients),
    ],
  });
  for (let contact = 0; contact < 500; contact += 1) {
    phone.write(`contact_${contact}`, `Somebody ${contact}`);
  }
  await phone.service.enable();
  phone.write('contact_1', 'Somebody else');
  const sync = async () => {
    if ((await phone.service.sync('periodic')) instanceof SyncFailed) {
      throw new Error('the sync failed');
    }
  };
  return { publish: await measure(sync), look: await measure(sync) };
};

const jobs: BackgroundJobs = {
  run({ name }, input) {
    const worker = new Worker(new URL('./file_worker.ts', import.meta.url), { type: 'module' });
    return new Promise((resolve, reject) => {
      worker.onmessage = ({ data }) => resolve(data);
      worker.onerror = ({ message }) => reject(new Error(message));
      worker.postMessage([name, input]);
    });
  },
};

async function measure(work: () => Promise<void>): Promise<Measured> {
  const stop = watchStandstill();
  const startedAt = performance.now();
  await work();
  const took = performance.now() - startedAt;
  return { took, longest: await stop() };
}

function watchStandstill(): () => Promise<number> {
  let last = performance.now();
  let longest = 0;
  let isOver = false;
  const look = (now: number) => {
    longest = Math.max(longest, now - last);
    last = now;
    if (!isOver) {
      requestAnimationFrame(look);
    }
  };
  requestAnimationFrame(look);
  return async () => {
    await new Promise(requestAnimationFrame);
    isOver = true;
    return longest;
  };
}

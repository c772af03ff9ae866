import { AccountKeyset } from '#/core/backup/format/account_keyset';
import { BackupPayload } from '#/core/backup/format/backup_payload';
import { RecordSet } from '#/core/backup/format/records/record_set';
import { RecordVersion } from '#/core/backup/format/records/record_version';
import { scopedId } from '#/core/backup/format/records/scoped_id';
import { FakeCloudAccount } from '#/core/backup/sync/testing/fake_cloud_account';
import { newAccountReader } from '#/core/backup/sync/testing/new_account_reader';
import { putGeneration, putKeyset } from '#/core/backup/sync/testing/put_generation';
import { secureRandom } from '#/core/crypto/secure_random';
import type { JsonObject } from '#/core/utils/json_object';

declare global {
  interface Window {
    /** Milliseconds that a new phone takes to read the account, and the longest time without a frame. */
    readAccount?: () => Promise<{ readonly took: number; readonly longest: number }>;
  }
}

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
  const stop = watchStandstill();
  const startedAt = performance.now();
  const plan = await newAccountReader(account).planner.plan();
  const took = performance.now() - startedAt;
  if (plan.branches.length !== 1) {
    throw new Error('the backup was not read');
  }
  return { took, longest: await stop() };
};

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

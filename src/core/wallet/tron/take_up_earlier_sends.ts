/*
 * Moves payments from a separate state file into the shared payment file, so that they can still
 * be followed. Records are added in memory, saved, and only then is the old file deleted. A
 * failure in between loses nothing, because the old file is still there for the next run.
 */
import type { FileSystem } from '#/platform/files/file_system';
import { jsonList } from '../../utils/json_list';
import { JsonRecord } from '../../utils/json_record';
import { AppLogger } from '../../utils/logger';
import { newPayment, type PaymentFile, type StoredPayment } from '../payments/payment_file';
import { readStateFile } from '../read_state_file';
import { transferPurposes } from '../wallet_transfer';
import { tronRowOf } from './tron_sends';

/** Earlier versions had a file of their own for payments under way. Its bytes are gone, but what has left can arrive. */
export async function takeUpEarlierSends(
  files: FileSystem,
  walletPath: string,
  payments: PaymentFile,
): Promise<void> {
  const path = `${walletPath}.tron.json`;
  const sends = await readStateFile(files, path, {
    fromJson: (json) => jsonList(json).map(earlierSendFromJson),
    trouble: 'TRON: payments of an earlier version could not be read',
  });
  // There is nothing to take over, so neither file is touched.
  if (sends === null) {
    return;
  }
  for (const send of sends) {
    // The transaction id is the key, so taking the same file up a second time replaces entries and
    // makes no duplicates.
    payments.records().set(send.txId, send);
  }
  try {
    // The order matters: deleting first would lose the payments if saving then failed.
    await payments.save();
    await files.delete(path);
  } catch (error) {
    AppLogger.w(`TRON: payments of an earlier version are taken up again next time: ${error}`);
  }
}

function earlierSendFromJson(json: unknown): StoredPayment {
  const record = new JsonRecord(json);
  const row = {
    assetId: record.text('assetId'),
    amount: record.amount('amount'),
    purpose: record.nameOrNull('purpose', transferPurposes),
    toSelf: record.flag('isToSelf'),
  };
  // The raw transaction is left empty because the old file doesn't hold it. The expiry becomes the
  // limit, and a record without an unanswered key gets an empty order.
  return newPayment({
    txId: record.text('txId'),
    order: record.textOrNull('unansweredKey') ?? '',
    sentAt: record.integer('createdAt'),
    raw: '',
    limit: record.integer('expiresAtMs'),
    row: tronRowOf(row, record.amount('quotedFeeSun')),
  });
}

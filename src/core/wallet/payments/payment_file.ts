import type { FileSystem } from '#/platform/files/file_system';
import { Turns } from '#/toolkit/turns';
import { WalletClosedException } from '../../error/exceptions';
import { jsonList } from '../../utils/json_list';
import type { JsonObject } from '../../utils/json_object';
import { JsonRecord } from '../../utils/json_record';
import { AppLogger } from '../../utils/logger';
import { writeJson } from '../../utils/write_json';
import { readStateFile } from '../read_state_file';
import { transferFromJson, transferToJson } from '../transfer_json';
import { WalletTransfer } from '../wallet_transfer';
import { type PaymentUnderWay, recordedFates } from './payment_under_way';
import type { PaymentBook } from './payments_under_way';

export interface StoredPayment extends PaymentUnderWay {
  /** What is handed over, as text. */
  readonly raw: string;
  /** Tells when it can't arrive any more, as the chain counts: a number of the account, or a height. */
  readonly limit: number;
  /** Null: the activity shows it only when the history has it. */
  readonly row: WalletTransfer | null;
  /** What was signed for a web page, which sends it itself. Empty for what the wallet sends. */
  readonly pageOrder: string;
}

interface NewPayment extends Pick<StoredPayment, 'txId' | 'order' | 'sentAt' | 'until' | 'raw' | 'limit'> {
  readonly pageOrder?: string;
  readonly row: Pick<WalletTransfer, 'assetId' | 'amount' | 'feeAtomic' | 'purpose'> | null;
}

/** One that is about to leave. */
export function newPayment({ pageOrder = '', row, sentAt, txId, ...payment }: NewPayment): StoredPayment {
  const seen = { txId, incoming: false, confirmations: 0, timestamp: new Date(sentAt) };
  return {
    ...payment,
    txId,
    sentAt,
    fate: 'open',
    landedAt: null,
    isUnclear: true,
    pageOrder,
    row: row && new WalletTransfer({ ...seen, ...row }),
  };
}

export type PaymentFiles = Pick<FileSystem, 'exists' | 'readText' | 'writeText'>;

/** The payments under way of a wallet that has no state of its own to keep them in: a file beside the wallet's. */
export class PaymentFile implements PaymentBook<StoredPayment> {
  readonly #files: PaymentFiles;
  readonly #path: string;
  readonly #records = new Map<string, StoredPayment>();
  readonly #writes = new Turns();

  /** `isClosed`: whoever closes a wallet may delete its files next. */
  constructor(
    files: PaymentFiles,
    walletPath: string,
    readonly isClosed: () => boolean,
  ) {
    this.#files = files;
    this.#path = `${walletPath}.payments.json`;
  }

  /** Takes up what was under way when the wallet was last open. Never rejects. */
  async open(): Promise<void> {
    const payments = await readStateFile(this.#files, this.#path, {
      fromJson: (json) => jsonList(json).flatMap((one) => readPayment(one) ?? []),
      trouble: 'Payments under way could not be read',
    });
    for (const payment of payments ?? []) {
      this.#records.set(payment.txId, payment);
    }
  }

  records(): Map<string, StoredPayment> {
    return this.#records;
  }

  rowOf({ fate, landedAt, pageOrder, row }: StoredPayment): WalletTransfer | null {
    // What a page never sent is nothing to tell of.
    return pageOrder !== '' && fate === 'failed' && landedAt === null ? null : row;
  }

  save(): Promise<void> {
    return this.#writes.take(async () => {
      if (this.isClosed()) {
        throw new WalletClosedException('the wallet is closed');
      }
      await this.#files.writeText(this.#path, writeJson([...this.#records.values()].map(paymentToJson)));
    });
  }

  /** Waits for all that is to be written. */
  settled(): Promise<void> {
    return this.#writes.settled();
  }
}

function paymentToJson({ isBeingRead = false, row, sentAt, ...payment }: StoredPayment): JsonObject {
  const isUnclear = payment.isUnclear || isBeingRead;
  return { ...payment, isUnclear, sentAt: Math.floor(sentAt), row: row && transferToJson(row) };
}

/** Null for one that is damaged: the others may still arrive. */
function readPayment(json: unknown): StoredPayment | null {
  try {
    return paymentFromJson(json);
  } catch (error) {
    AppLogger.w(`A payment under way could not be read: ${error}`);
    return null;
  }
}

function paymentFromJson(json: unknown): StoredPayment {
  const record = new JsonRecord(json);
  const { row } = json as JsonObject;
  return {
    txId: record.text('txId'),
    order: record.text('order'),
    sentAt: record.integer('sentAt'),
    until: record.integerOrNull('until') ?? undefined,
    fate: record.nameOrNull('fate', recordedFates) ?? 'open',
    landedAt: record.integerOrNull('landedAt'),
    isUnclear: record.flag('isUnclear'),
    isRefused: record.flagOrNull('isRefused') ?? undefined,
    replacedBy: record.textOrNull('replacedBy') ?? undefined,
    arrivedAs: record.textOrNull('arrivedAs') ?? undefined,
    raw: record.text('raw'),
    limit: record.integer('limit'),
    row: row ? transferFromJson(row) : null,
    pageOrder: record.textOrNull('pageOrder') ?? '',
  };
}

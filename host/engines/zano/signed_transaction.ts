import { randomBytes } from 'node:crypto';
import { readRecord, writeRecord } from '../practice_ledger/ledger_record';
import { transactionIdOf } from '../practice_ledger/ledger_state';
import { readSignedText, writeSignedText } from './signed_text';
import type { Output, TransactionRequest } from './transaction';
import type { WalletKeys } from './wallet_keys';

export interface SignedTransaction {
  /** With its id: the ledger takes it once, however often it is sent. */
  readonly request: TransactionRequest & { readonly id: string };
  /** Hexadecimal. */
  readonly blob: string;
}

/** Gives another id each time, also for the same payment. */
export function signTransaction(request: TransactionRequest, { spend }: WalletKeys): SignedTransaction {
  const text = writeRecord({ ...request, nonce: randomBytes(8).toString('hex') });
  return {
    request: { ...request, id: transactionIdOf({}, text) },
    blob: writeSignedText(text, spend.secret),
  };
}

/** Null for one of another wallet, and for one that was damaged. */
export function readSignedTransaction(blob: string, { spend }: WalletKeys): SignedTransaction | null {
  const text = readSignedText(blob, () => spend.public);
  const record = text === null ? null : readRecord<Output>(text);
  return text !== null && record && 'inputs' in record
    ? { request: { ...record, id: transactionIdOf({}, text) }, blob }
    : null;
}

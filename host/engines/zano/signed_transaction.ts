import { randomBytes } from 'node:crypto';
import { sha256 } from '#/core/crypto/sha256';
import { readRecord, writeRecord } from '../practice_ledger/ledger_record';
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
  return { request: { ...request, id: idOf(text) }, blob: writeSignedText(text, spend.secret) };
}

/** Null for one of another wallet, and for one that was damaged. */
export function readSignedTransaction(blob: string, { spend }: WalletKeys): SignedTransaction | null {
  const text = readSignedText(blob, () => spend.public);
  const record = text === null ? null : readRecord<Output>(text);
  return text !== null && record && 'inputs' in record
    ? { request: { ...record, id: idOf(text) }, blob }
    : null;
}

function idOf(text: string): string {
  return Buffer.from(sha256(Buffer.from(text))).toString('hex');
}

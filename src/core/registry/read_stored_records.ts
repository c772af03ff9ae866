import { parseJsonOrNull } from '../utils/parse_json_or_null';
import { WalletRecord } from './wallet_record';

export interface StoredRecords {
  readonly records: readonly WalletRecord[];
  /** Something in the text is not a wallet's record: there may be more wallets than `records`. */
  readonly isDamaged: boolean;
}

/** One record: braces around anything but further braces, unless those are in a text. */
const recordPattern = /\{(?:[^{}"]|"(?:[^"\\]|\\.)*")*\}/g;

/** Reads one record after the other, so that a damaged one hides no other wallet. */
export function readStoredRecords(text: string): StoredRecords {
  const list = parseJsonOrNull(text);
  const items = Array.isArray(list) ? list : (text.match(recordPattern) ?? []).map(parseJsonOrNull);
  const records = items.map(WalletRecord.fromJson).filter((record) => record !== null);
  return { records, isDamaged: !Array.isArray(list) || records.length < items.length };
}

import { FormatException } from '#/toolkit/format_exception';
import { parseBackupJson } from './parse_backup_json';

/** Throws a `FormatException` for bytes that aren't UTF-8 or not JSON. */
export function decodeJsonBytes(bytes: Uint8Array): unknown {
  let text: string;
  try {
    text = new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    throw new FormatException('not UTF-8');
  }
  return parseBackupJson(text);
}

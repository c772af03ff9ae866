import { readFile } from 'node:fs/promises';
import { join } from 'node:path';

/**
 * The text of ".env". PowerShell on Windows writes files in UTF-16 unless it is told otherwise, also what it appends to
 * one of another kind: then each of its letters comes with a zero.
 */
export async function readEnvFile(folder: string): Promise<string> {
  const bytes = await readFile(join(folder, '.env'));
  const text = bytes.toString(bytes[0] === 0xff && bytes[1] === 0xfe ? 'utf16le' : 'utf8');
  return text.replaceAll('\0', '');
}

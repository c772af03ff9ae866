import { readFile } from 'node:fs/promises';
import { join } from 'node:path';

/** The text of ".env". PowerShell on Windows writes files in UTF-16 unless it is told otherwise. */
export async function readEnvFile(folder: string): Promise<string> {
  const bytes = await readFile(join(folder, '.env'));
  return bytes.toString(bytes[0] === 0xff && bytes[1] === 0xfe ? 'utf16le' : 'utf8');
}

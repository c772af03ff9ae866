import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { Locator } from 'playwright-core';
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';

const program = createRequire(import.meta.url).resolve('zxing-wasm/reader/zxing_reader.wasm');

/** What a camera reads from the QR code in this view; null when it can't. */
export async function readCode(view: Locator): Promise<string | null> {
  prepareZXingModule({ overrides: { wasmBinary: readFileSync(program).buffer } });
  const picture = await view.screenshot();
  const [code] = await readBarcodes(picture, { maxNumberOfSymbols: 1, textMode: 'Plain' });
  return code?.text ?? null;
}

/*
 * Checks with a stubbed `fetch` that `TronWebBundle` recovers from a failed load and that callers
 * at the same time share one.
 */
import { expect, test, vi } from 'vitest';
import { TronWebBundle } from './tron_web_bundle';

test('a library that could not be read is read anew, once for all, and letter by letter', async () => {
  // As the replacement in `String.replace`, "$&" would be expanded, so this text shows whether the
  // library is pasted in unchanged.
  const library = '`$&` $` __TOKEN__';
  const fetch = vi.fn().mockRejectedValueOnce(new TypeError('no answer'));
  fetch.mockImplementation(async () => new Response(library));
  vi.stubGlobal('fetch', fetch);
  const bundle = new TronWebBundle();
  await bundle.load();
  expect(bundle.script).toBeNull();
  await Promise.all([bundle.load(), bundle.load()]);
  expect(bundle.script).toContain(library);
  expect(fetch).toHaveBeenCalledTimes(2);
  vi.unstubAllGlobals();
});

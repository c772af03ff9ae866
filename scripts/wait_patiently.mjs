import { vi } from 'vitest';

// What a test waits for may take a while on a busy machine. The libraries would give up after a second.
const longestWait = 10_000;

const { waitFor, waitUntil } = vi;
/** @param {Parameters<typeof waitFor>[1]} options */
const patiently = (options = {}) =>
  typeof options === 'number' ? options : { timeout: longestWait, ...options };
vi.waitFor = (callback, options) => waitFor(callback, patiently(options));
vi.waitUntil = (callback, options) => waitUntil(callback, patiently(options));

if (globalThis.document) {
  const { configure } = await import('@testing-library/dom');
  configure({ asyncUtilTimeout: longestWait });
}

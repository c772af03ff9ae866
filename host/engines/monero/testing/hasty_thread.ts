/**
 * The same as `regtest_thread`, for tests that can't wait: a wallet that is up to date looks again at once, and ten minutes
 * have passed by then. So long the library waits for a transaction that its daemon has lost.
 */
const restMs = 10_000;
const shortRestMs = 100;
const passedMs = 600_000;

const startTimer = globalThis.setTimeout;
const now = Date.now;
let ahead = 0;
Date.now = () => now() + ahead;
globalThis.setTimeout = ((action: () => void, delayMs: number) => {
  const isRest = delayMs === restMs;
  ahead += isRest ? passedMs : 0;
  return startTimer(action, isRest ? shortRestMs : delayMs);
}) as typeof setTimeout;

await import('./regtest_thread');

export {};

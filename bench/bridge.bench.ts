import type { Bench } from './bench';
import { withBridge } from './with_app';

export default [
  {
    name: 'Bridge call among 50 at once',
    unit: 'µs',
    allowed: 100,
    run: () => withBridge((page) => page.evaluate(timeCalls, 50)),
  },
  {
    // Nearly all of it is the browser's: a bare WebSocket message takes as long, there and back.
    name: 'Bridge call alone',
    unit: 'µs',
    allowed: null,
    run: () => withBridge((page) => page.evaluate(timeCalls, 1)),
  },
  {
    name: '32 MiB from the host to the page',
    unit: 'ms',
    allowed: 300,
    run: () => withBridge((page) => page.evaluate(timeBytes)),
  },
] satisfies Bench[];

/** Runs in the page: microseconds a call. */
async function timeCalls(atOnce: number): Promise<number> {
  const rounds = 3000 / atOnce;
  const packageInfo = window.hostLink?.services.packageInfo;
  const measure = async () => {
    const start = performance.now();
    for (let round = 0; round < rounds; round += 1) {
      await Promise.all(Array.from({ length: atOnce }, () => packageInfo?.read()));
    }
    return ((performance.now() - start) * 1000) / (rounds * atOnce);
  };
  await measure();
  return measure();
}

/** Runs in the page: milliseconds to get a file whole. */
async function timeBytes(): Promise<number> {
  const files = window.hostLink?.services.files;
  const size = 32 * 1024 * 1024;
  await files?.writeBytes('/temporary/bench', new Uint8Array(size).fill(7));
  const start = performance.now();
  const bytes = await files?.readBytes('/temporary/bench');
  const time = performance.now() - start;
  if (bytes?.length !== size) {
    throw new Error(`Got ${bytes?.length} bytes`);
  }
  return time;
}

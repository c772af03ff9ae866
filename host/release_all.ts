import type { HostLog } from './services/host_service';

export type Release = () => void | Promise<void>;

const limitMs = 5_000;

/**
 * Releases what `owner` held, the last thing first. When one hangs until the time is up, the others are
 * released without waiting, and whoever comes next need not wait either.
 */
export async function releaseAll(owner: string, releases: readonly Release[], log: HostLog): Promise<void> {
  let timer: NodeJS.Timeout | undefined;
  const timeUp = new Promise<void>((resolve) => {
    timer = setTimeout(() => {
      log.warn(`Host: not all that ${owner} held is released after ${limitMs / 1000} s.`);
      resolve();
    }, limitMs);
  });
  for (const release of releases.toReversed()) {
    const released = (async () => release())().catch((error) =>
      log.warn(`Host: could not release what ${owner} held: ${error}`),
    );
    await Promise.race([released, timeUp]);
  }
  clearTimeout(timer);
}

/*
 * Each round starts a host on the same folder, compares what it stored with what was acknowledged
 * before, then writes on until the next kill. The acknowledged counts live here, outside the host,
 * and so outlast it. The first round with a fault is the last.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { HostProcess } from '../driver/host_process';
import { linkPage } from './page_link';
import { countUp, readCounts, type Store } from './stored_counts';

/** Every third kill hits a start. */
const longestStartMs = 250;
const longestWritingMs = 300;

/**
 * Kills a host again and again, at random moments, while a page writes into all of its stores. Answers what was lost or
 * broken, and what the host complained about.
 */
export async function repeatKills(
  times: number,
  onKill: (kills: number) => void = () => {},
): Promise<string[]> {
  const dataFolder = await mkdtemp(join(tmpdir(), 'wallet-kills-'));
  const acknowledged = new Map<Store, number>();
  const faults: string[] = [];
  let host: HostProcess | null = null;
  try {
    // Runs one round more than asked, so that the last counted kill is checked too: ten kills take
    // eleven starts.
    for (let kills = 0; kills <= times && faults.length === 0; kills += 1) {
      const log: string[] = [];
      host = await HostProcess.start(dataFolder, log);
      const { services } = await linkPage(host.address);
      const stored = await readCounts(services);
      // More than was acknowledged is fine, as a kill can come between a write and its answer.
      // With 7 acknowledged, 8 passes and 6 is a loss.
      const missing = [...acknowledged].filter(([store, count]) => stored[store] < count);
      faults.push(
        ...missing.map(([store, count]) => `${store}: ${stored[store]} of ${count} after ${kills} kills`),
      );
      if (stored.second > stored.first) {
        faults.push(`Preferences out of order: ${stored.first} and ${stored.second}`);
      }
      faults.push(...log.filter((line) => /damaged|can not|Error/.test(line)));

      // Starts above the furthest store, so no number is written twice, which would spoil the rows
      // per count.
      const from = Math.max(...Object.values(stored)) + 1;
      void countUp(services, from, (store, count) => acknowledged.set(store, count));
      await wait(Math.random() * longestWritingMs);
      await host.kill();
      if (kills % 3 === 2) {
        await HostProcess.startAndKill(dataFolder, Math.random() * longestStartMs);
      }
      onKill(kills + 1);
    }
    return faults;
  } finally {
    await host?.kill();
    await rm(dataFolder, { recursive: true });
  }
}

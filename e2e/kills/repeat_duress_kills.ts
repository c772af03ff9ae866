import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { vi } from 'vitest';
import { HostProcess } from '../driver/host_process';

const longestWorkMs = 2_500;

/**
 * Kills a host again and again, at random moments, while the duress mode is set up, switched, changed and deleted and
 * its profiles are loaded in turn. Answers what that did to the real wallets, and what was left that nobody owns.
 */
export async function repeatDuressKills(times: number): Promise<string[]> {
  const dataFolder = await mkdtemp(join(tmpdir(), 'wallet-duress-kills-'));
  let host = await HostProcess.start(dataFolder);
  const startApp = async () => {
    vi.resetModules();
    const app = await import('./duress_app');
    return { ...app, ...(await app.startApp(host.address)) };
  };
  try {
    let app = await startApp();
    await app.createRealWallets();
    const addresses = await app.openRealWallets();
    const faults: string[] = [];
    for (let kills = 1; kills <= times && faults.length === 0; kills += 1) {
      let isOver = false;
      // What still waited for the host ends with an error of its own, up to a minute later.
      app.keepChanging().catch((error) => isOver || faults.push(`before kill ${kills}: ${error.stack}`));
      await wait(Math.random() * longestWorkMs);
      isOver = true;
      app.end();
      await host.kill();

      host = await HostProcess.start(dataFolder);
      app = await startApp();
      const remains = await app.findRemains(dataFolder);
      faults.push(...remains.map((name) => `left after kill ${kills}: ${name}`));
      const found = await app.openRealWallets();
      if (`${found}` !== `${addresses}`) {
        faults.push(`real wallets after kill ${kills}: ${found}`);
      }
    }
    app.end();
    return faults;
  } finally {
    await host.kill();
    await rm(dataFolder, { recursive: true });
  }
}

import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { access, cp, mkdir, rename, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';
import type { Browser } from 'playwright-core';
import type { CoinName } from '#/core/coins/coin_type';
import { App } from './app';
import { readPhrase } from './phrases';

/** Unlocks the app of every phone that came with wallets. */
export const readyPin = '135790';

const project = fileURLToPath(new URL('../../', import.meta.url));
/** Longer than any folder takes to be made. */
const longestMakingMs = 60_000;

/**
 * Puts wallets of these coins into a new phone's data folder; the last one is open. They are made once for each build of
 * the app, by the taps of a person, and copied from then on.
 */
export async function copyReadyWallets(
  browser: Browser,
  coins: readonly CoinName[],
  dataFolder: string,
): Promise<void> {
  const ready = join(project, 'node_modules/.cache/ready_wallets', buildId(), coins.join('_'));
  const making = `${ready}.making`;
  const until = Date.now() + longestMakingMs;
  while (!(await exists(ready))) {
    if (await begins(making)) {
      const app = await App.install(browser, { network: 'none', reducesMotion: true });
      try {
        await makeWallets(app, coins);
        await app.stop();
        await cp(app.dataFolder, making, { recursive: true });
        await rename(making, ready).catch(async (error) => {
          // On a slow machine somebody else may have taken over, and was faster.
          if (!(await exists(ready))) {
            throw error;
          }
        });
      } finally {
        await app.end();
        await rm(making, { recursive: true, force: true });
      }
    } else if (Date.now() > until) {
      await rm(making, { recursive: true, force: true }); // Whoever made it was killed.
    }
    await wait(100);
  }
  await cp(ready, dataFolder, { recursive: true });
}

async function makeWallets(app: App, coins: readonly CoinName[]): Promise<void> {
  // A slow step here says nothing about what is tested, and other tests wait for the same wallets.
  app.page.setDefaultTimeout(longestMakingMs);
  await app.start();
  for (const [index, coin] of coins.entries()) {
    // The chain of the wallet that is open shows its wallets already.
    await app.key(`chain_${coins.indexOf(coin) < index ? 'manage' : 'row'}_${coin}`).tap();
    await app.key('wallets_create').tap();
    if (index === 0) {
      await app.choosePin(readyPin);
    }
    await readPhrase(app, readyPin); // So that the app doesn't ask for it in the middle of a test.
    if (index < coins.length - 1) {
      await app.key('floating_tab_1').tap();
    }
  }
}

/** Another one for each change of the app, whose folders may look different. */
function buildId(): string {
  const hash = createHash('sha256');
  for (const part of ['page', 'host']) {
    hash.update(readFileSync(join(project, `dist/${part}.sources`)));
  }
  return hash.digest('hex').slice(0, 16);
}

async function begins(folder: string): Promise<boolean> {
  await mkdir(join(folder, '..'), { recursive: true });
  try {
    await mkdir(folder);
    return true;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'EEXIST') {
      return false;
    }
    throw error;
  }
}

async function exists(path: string): Promise<boolean> {
  return access(path).then(
    () => true,
    () => false,
  );
}

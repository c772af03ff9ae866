/*
 * Checks that the first screen comes without the scripts that are loaded late, and that a start
 * without wallets leads to the welcome screen and clears leftover files. holdLateCode has to be
 * called before each reload or new start, and the function it returns lets the scripts through
 * again.
 */
import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import type { App } from './driver/app';
import { setUpDuress } from './driver/duress';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

/** From now on everything that is loaded late stays on its way, until the answer is called. */
async function holdLateCode(app: App): Promise<() => Promise<void>> {
  const arrival = Promise.withResolvers<void>();
  // Scripts named in the page's HTML belong to the first load and pass; the other .js files are
  // held.
  const page = await (await fetch(new URL(app.host.address).origin)).text();
  let held = 0;
  await app.page.route(
    ({ pathname }) => pathname.endsWith('.js') && !page.includes(pathname),
    async (route) => {
      held += 1;
      await arrival.promise;
      await route.continue();
    },
  );
  return async () => {
    await expect.poll(() => held).toBeGreaterThan(0); // Else nothing was shown by it.
    arrival.resolve();
    // Waits for the handlers that are still passing their requests on, so none is cut off halfway.
    await app.page.unrouteAll({ behavior: 'wait' });
  };
}

const walletFiles = async (app: App) =>
  (await readdir(join(app.dataFolder, 'support'))).filter((name) => name.startsWith('wallet_'));

/** As when the app ends right after the files, the passwords and the entry of its last wallet have gone. */
async function deleteLastWallet(app: App): Promise<void> {
  const { files, preferences, secretStore } = await app.openBridge();
  // Without a registry the template yields the text 'undefined', which JSON.parse rejects, so the
  // test stops here.
  const [wallet] = JSON.parse(`${(await preferences.load()).get('wallet_registry_v1')?.value}`);
  for (const name of (await walletFiles(app)).filter((name) => name.startsWith(`wallet_${wallet.id}`))) {
    await files.delete(`/support/${name}`);
  }
  for (const key of (await secretStore.keys()).filter((key) => key.endsWith(`_${wallet.id}`))) {
    await secretStore.delete(key);
  }
  await preferences.write('wallet_registry_v1', { kind: 'string', value: '[]' });
}

test('the first screen waits for nothing that is loaded late', async () => {
  const app = await startApp({ network: 'none', wallets: ['zano'], width: 360, reducesMotion: true });
  await app.enterPin(readyPin);
  await setUpDuress(app);
  let release = await holdLateCode(app);
  await app.reload();
  // Must appear while the late scripts are still held; they are released only afterwards.
  await app.text('Welcome back').waitFor();
  await release();

  await deleteLastWallet(app);
  // Some wallet files remain though the registry is empty, so the next start has something to
  // clear away.
  expect(await walletFiles(app)).not.toEqual([]);
  release = await holdLateCode(app);
  await app.reload();
  await release();
  await app.text('Welcome to Rivevir Ovuvor').waitFor();
  await expect.poll(() => walletFiles(app)).toEqual([]);

  release = await holdLateCode(app);
  await app.startAnew();
  await release();
  await app.text('Welcome to Rivevir Ovuvor').waitFor();
});

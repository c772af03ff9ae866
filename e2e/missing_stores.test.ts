import { mkdir, rename, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import type { App } from './driver/app';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

const shots = process.env.SHOTS;
const shot = async (app: App, name: string) => {
  if (shots) {
    await app.page.waitForTimeout(600);
    await app.page.screenshot({ path: `${shots}/${name}.png` });
  }
};

test.each([
  ['preferences.entries', 'Your wallets are back'],
  ['secrets.entries', 'Passwords are missing'],
  ['support', 'Wallet files are missing'],
])('a person whose "%s" is gone reads so, and finds the wallet once it is back', async (name, title) => {
  const app = await startApp({ network: 'none', wallets: ['zano'] });
  await app.enterPin(readyPin);
  const address = await app.addressOf('Zano Wallet');
  await app.stop();

  const away = join(app.dataFolder, 'away');
  await mkdir(away);
  const names = name.includes('.') ? [name, `${name}.copy`] : [name];
  for (const one of names) {
    await rename(join(app.dataFolder, one), join(away, one));
  }
  if (!name.includes('.')) {
    await mkdir(join(app.dataFolder, name));
  }
  await app.start();
  await app.key('storage_loss').filter({ hasText: title }).waitFor();
  await shot(app, `${name}-1`);
  await app.key('storage_loss_read').tap();
  await shot(app, `${name}-2`);
  if (name === 'secrets.entries') {
    await app.text('Zano Wallet').tap();
    await shot(app, `${name}-3`);
  } else {
    await app.enterPin(readyPin);
    await shot(app, `${name}-3`);
  }
  await app.stop();

  for (const one of names) {
    await rm(join(app.dataFolder, one), { recursive: true, force: true });
    await rename(join(away, one), join(app.dataFolder, one));
  }
  await app.start();
  await app.enterPin(readyPin);
  expect(await app.addressOf('Zano Wallet')).toBe(address);
});

test('keys', async () => {
  const app = await startApp({ network: 'none', wallets: ['zano'] });
  await app.stop();
  for (const one of ['master_keys.entries', 'master_keys.entries.copy']) {
    await rename(join(app.dataFolder, one), join(app.dataFolder, `${one}.away`));
  }
  await app.start();
  await app.enterPin(readyPin);
  await app.key('pin_message').filter({ hasText: 'Try again in' }).waitFor();
  await shot(app, `keys-1`);
});

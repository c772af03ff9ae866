import { mkdir, readdir, rename, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

test('whoever starts without a part of the data reads what is missing, and finds all as it was once it is back', async () => {
  const app = await startApp({ network: 'none', wallets: ['zano'] });
  await app.enterPin(readyPin);
  const address = await app.addressOf('Zano');

  for (const [name, title] of [
    ['preferences.entries', 'Your wallets are back'],
    ['secrets.entries', 'Passwords are missing'],
    ['master_keys.entries', null],
  ] as const) {
    await app.stop();
    const away = `${app.dataFolder}/away`;
    await mkdir(away);
    const files = (await readdir(app.dataFolder)).filter((file) => file.startsWith(name));
    for (const file of files) {
      await rename(join(app.dataFolder, file), join(away, file));
    }
    await app.start();
    if (title) {
      await app.key('storage_loss').filter({ hasText: title }).waitFor();
      await app.key('storage_loss_read').tap();
    } else {
      await app.enterPin(readyPin);
      const message = app.key('pin_message').filter({ hasText: 'The key to your passwords is missing' });
      await message.filter({ hasText: 'Try again in' }).waitFor();
    }
    await app.stop();
    for (const file of files) {
      await rename(join(away, file), join(app.dataFolder, file));
    }
    await rm(away, { recursive: true });
  }
  await app.start();
  await app.enterPin(readyPin);
  expect(await app.addressOf('Zano')).toBe(address);
});

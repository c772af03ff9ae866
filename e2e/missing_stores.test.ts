/*
 * Takes away or damages stored files between runs of the app and checks that the same wallets are
 * found again. The first test moves one store at a time into a side folder, waits for what the app
 * says about it and moves the files back. The second overwrites wallet files and compares the
 * addresses before and after. Files are touched while the app is stopped.
 */
import { mkdir, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { openWallet } from './driver/open_wallet';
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
    // The list is kept, so that exactly the files moved away here are moved back below.
    const files = (await readdir(app.dataFolder)).filter((file) => file.startsWith(name));
    for (const file of files) {
      await rename(join(app.dataFolder, file), join(away, file));
    }
    await app.start();
    if (name !== 'secrets.entries') {
      await app.enterPin(readyPin); // Which is lost with the secrets.
    }
    if (title) {
      await app.key('storage_loss').filter({ hasText: title }).waitFor();
      await app.key('storage_loss_read').tap();
    } else {
      // Filtering twice asks for both texts in the same message: the cause and the waiting time.
      const message = app.key('pin_message').filter({ hasText: 'The key to your passwords is missing' });
      await message.filter({ hasText: 'Try again in' }).waitFor();
    }
    await app.stop();
    for (const file of files) {
      await rename(join(away, file), join(app.dataFolder, file));
    }
    // The next round's mkdir would fail if the folder were still there.
    await rm(away, { recursive: true });
  }
  await app.start();
  await app.enterPin(readyPin);
  expect(await app.addressOf('Zano')).toBe(address);
});

// Each says in words of its own that a file is damaged, and none that it isn't the password.
test('wallets whose files are damaged open from the copies of their phrases', async () => {
  const app = await startApp({ network: 'none', wallets: ['monero', 'zano', 'bitcoin'] });
  const { bitcoin, monero, zano } = CoinType;
  const addresses = async () => [
    await openWallet(app, monero),
    await openWallet(app, zano),
    await openWallet(app, bitcoin),
  ];
  await app.enterPin(readyPin);
  const before = await addresses();
  await app.stop();

  const support = join(app.dataFolder, 'support');
  // Fits names such as wallet_zano_1 and wallet_monero_1.keys; a name with any other ending is
  // left alone.
  const phrases = (await readdir(support)).filter((name) =>
    /^wallet_(monero_\d+\.keys|[a-z]+_\d+)$/.test(name),
  );
  for (const name of phrases) {
    const content = await readFile(join(support, name));
    // The length stays the same: of 100 bytes the first 40 are kept and the other 60 become zero.
    await writeFile(join(support, name), content.fill(0, 40));
  }
  await app.start();
  await app.enterPin(readyPin);
  expect(await addresses()).toEqual(before);
});

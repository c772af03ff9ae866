/*
 * Follows a first-time user through the whole app with no network. The first test makes two
 * wallets, starts anew and restores them in the opposite order, comparing addresses. The second
 * kills the host in the middle of making a wallet and checks that a fresh start isn't hindered by
 * what was left behind.
 */
import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { readPhrase, restoreFrom } from './driver/phrases';
import { startApp } from './driver/start_app';

const pin = '135790';

test('a newcomer makes two wallets, writes down their phrases and gets both back on an empty phone', async () => {
  const app = await startApp({ network: 'none' });
  await app.key('chain_row_zano').tap();
  await app.key('wallets_create').tap();
  await app.choosePin(pin);
  const zano = { address: await app.addressOf('Zano'), phrase: await readPhrase(app, pin) };

  await app.key('floating_tab_1').tap();
  await app.key('chain_row_monero').tap();
  await app.key('wallets_create').tap();
  const monero = { address: await app.addressOf('Monero'), phrase: await readPhrase(app, pin) };

  await app.startAnew();
  await app.key('chain_row_monero').tap();
  await restoreFrom(app, monero.phrase);
  await app.choosePin(pin);
  expect(await app.addressOf('Monero')).toBe(monero.address);

  await app.key('floating_tab_1').tap();
  await app.key('chain_row_zano').tap();
  await restoreFrom(app, zano.phrase);
  expect(await app.addressOf('Zano')).toBe(zano.address);
});

test('a host killed while it makes the first wallet starts again as if nothing had been', async () => {
  const app = await startApp({ network: 'none' });
  // Holds the wallet's making for a minute, which leaves time to kill the host before it ends.
  await app.configureEngine('zano', { delays: { ZANO_PlainWallet_generate: 60_000 } });
  await app.key('chain_row_zano').tap();
  await app.key('wallets_create').tap();
  await app.enterPin(pin);
  await app.enterPin(pin);
  // Something must be on disk before the kill, or there would be no leftovers to test.
  await expect.poll(() => readdir(join(app.dataFolder, 'support'))).not.toEqual([]);
  await app.kill();

  await app.start();
  await app.key('chain_row_zano').tap();
  await app.key('wallets_create').tap();
  // A different PIN shows that the one entered before the kill no longer counts.
  const otherPin = '246801';
  await app.choosePin(otherPin);
  const address = await app.addressOf('Zano');
  await app.reload();
  await app.enterPin(otherPin);
  expect(await app.addressOf('Zano')).toBe(address);
});

import { expect, test } from 'vitest';
import { startServer } from '../practice/servers/start_server';
import { PracticeNode } from '../practice/zano/practice_node';
import type { App } from './driver/app';
import { duressPin, lock, setUpDuress } from './driver/duress';
import { findJumps } from './driver/find_jumps';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';
import { startFundedZano } from './driver/start_funded_zano';

async function openAliases(app: App): Promise<void> {
  await app.key('home_header_settings').tap();
  await app.key('settings_aliases').tap();
}

async function register(app: App, alias: string): Promise<void> {
  await app.key('alias_field').fill(alias);
  await app.text('is available').waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.key('alias_continue_btn').tap();
  await app.text('0.01 ZANO').first().waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.key('alias_register').tap();
}

test('an alias is claimed, resolves in the address book, is there after a restart, and leads from no decoy to its wallet', async () => {
  const { app, address } = await startFundedZano();
  await openAliases(app);
  await register(app, ' @Alice7 ');
  await app.text('@alice7 is yours!').waitFor();
  await app.key('alias_done').tap();

  await app.configureEngine('zano', { blockTime: 100 });
  await app.key('settings_contacts').tap();
  await app.key('contacts_add').tap();
  const found = `✓ ${address.slice(0, 6)}…${address.slice(-6)}`;
  await expect
    .poll(async () => {
      await app.key('contact_address_field').fill('');
      await app.key('contact_address_field').fill('@alice7');
      await app.key('contact_status').filter({ hasNotText: 'Resolving…' }).waitFor();
      return app.key('contact_status').innerText();
    })
    .toBe(found);
  await app.stop();

  await app.start();
  await app.enterPin(readyPin);
  await app.showsName('@alice7');
  await openAliases(app);
  await app.key('alias_handle').filter({ hasText: '@alice7' }).waitFor();
  await app.key('alias_copy').tap();
  await app.text('Alias copied').waitFor();
  expect(await app.page.evaluate(() => navigator.clipboard.readText())).toBe('@alice7');

  await app.back();
  await app.back();
  await app.key('settings_duress').waitFor({ state: 'detached' });
  await setUpDuress(app);
  await lock(app);
  await app.text('Zano Wallet').waitFor();
  await app.enterPin(readyPin);
  await app.showsName('@alice7');
  await lock(app);
  await app.text('Zano Wallet').waitFor();
  await app.enterPin(duressPin);
  await app.showsName('Zano Wallet');
});

test('an alias that may be paid for is not offered again, a crash later neither', async () => {
  const { app } = await startFundedZano();
  await app.configureEngine('zano', { replies: { send_transaction: '' } });
  await openAliases(app);
  await register(app, 'alice7');
  const isUnclear = () => app.text('Check your activity before sending again.').waitFor();
  await isUnclear();
  expect(await app.overflow()).toEqual([]);
  await app.kill();

  await app.start();
  await app.enterPin(readyPin);
  await openAliases(app);
  await isUnclear();
  expect(await app.key('alias_field').count()).toBe(0);
});

test('whoever leaves while an alias is registered reads what became of it', async () => {
  const { app } = await startFundedZano();
  await app.configureEngine('zano', { delays: { send_transaction: 3_000 } });
  await openAliases(app);
  await register(app, 'alice7');
  await app.text('Broadcasting to the Zano network.').waitFor();
  await app.back();
  await app.key('alias_register').waitFor({ state: 'detached' });
  await app.text('@alice7 is yours!').waitFor();
});

test('the address makes room for an alias that is found while it shows, and nothing jumps', async () => {
  const node = await startServer(new PracticeNode());
  const settings = { ZANO_NODES: node.url, ZANO_API_URL: node.url };
  const app = await startApp({ wallets: ['zano'], settings, width: 360 });
  await app.enterPin(readyPin);
  node.aliases = new Map([['alice7', await app.addressOf('Zano')]]);
  node.delayMs = 1_000;
  await app.reload();
  await app.enterPin(readyPin);
  await app.key('home_receive').tap();
  await app.key('receive_alias').waitFor({ timeout: 20_000 });
  await app.overflow();
  expect(await findJumps(app.page)).toEqual([]);
});

/*
 * Three end-to-end tests take away what the app connects to: the network in the first, usable
 * Bitcoin nodes in the second, both Zano nodes in the third. Each waits for the notice that names
 * the trouble, checks that nothing overflows, then brings a connection back and expects the screen
 * to recover. The order of steps carries the meaning, since networks, servers and engine settings
 * change while the app is running.
 */
import { expect, test } from 'vitest';
import { fundAddress } from '../host/engines/zano/fund_address';
import { ElectrumServer } from '../practice/bitcoin/electrum_server';
import { startServer } from '../practice/servers/start_server';
import { PracticeNode } from '../practice/zano/practice_node';
import { findJumps } from './driver/find_jumps';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

test('without a network the home says how old its figures are, and goes on by itself when that is back', async () => {
  const app = await startApp({ wallets: ['zano'], width: 360 });
  await app.enterPin(readyPin);
  const address = await app.addressOf('Zano');
  await app.showsName('Zano Wallet');
  await app.setNetwork('none');
  await app.shows('offline_banner', /Showing balances from \d+:\d+ [AP]M/);
  expect(await app.key('home_send').isEnabled()).toBe(false);
  expect(await app.overflow()).toEqual([]);

  // Paid in while the app is still offline. No tap or reload follows, so the 5 ZANO can only show
  // if the app syncs by itself.
  await fundAddress(app.dataFolder, address, '5', 'ZANO');
  await app.setNetwork('wifi');
  await app.key('offline_banner').waitFor({ state: 'detached' });
  await app.shows('home_assets', '5 ZANO');
});

test('when no node is of any use, the details say so and lead to one that has come meanwhile', async () => {
  const useless = await startServer(new ElectrumServer());
  const next = await startServer(new ElectrumServer());
  // One server runs but is on the wrong chain, the other is stopped yet stays in the settings, so
  // neither can be synced with at first.
  useless.isOnWrongChain = true;
  await next.stop();
  const app = await startApp({ settings: { BTC_NODES: `${useless.url} ${next.url}` }, width: 360 });
  await app.key('chain_row_bitcoin').tap();
  await app.key('wallets_create').tap();
  await app.choosePin(readyPin);

  // Nobody has read yet what is in it.
  await app.shows('node_banner', `Can't sync with ${useless.address}`);
  // A dash, not $0.00: zero would claim that a balance had been read. The end of this test expects
  // $0.00, once a node has answered.
  await app.shows('home_total_balance', '–');
  await app.shows('home_assets', '–');
  await app.shows('home_no_activity', "Couldn't load activity");
  expect(await app.overflow()).toEqual([]);
  // The notices take each other's place, and nothing jumps for it.
  const earlierJumps = await findJumps(app.page);
  // Swaps the node notice for the offline one and back. Comparing with the earlier list leaves out
  // whatever moved before.
  await app.setNetwork('none');
  await app.key('offline_banner').waitFor();
  await app.setNetwork('wifi');
  await app.key('node_banner').waitFor();
  expect(await findJumps(app.page)).toEqual(earlierJumps);
  await app.key('home_sync_chip').filter({ hasText: 'Sync failed' }).tap();
  await app.text('trying another node often fixes it').waitFor();
  expect(await app.overflow()).toEqual([]);
  await next.start();
  await app.key('sync_details_switch_node').tap();
  await app.text(`Now using ${next.address}`).waitFor();
  await app.shows('sync_details_title', 'Up to date');
  await app.shows('home_total_balance', '$0.00');
  expect(await app.key('node_banner').count()).toBe(0);
});

test('a wallet that waits for its engine to find a node says so too', async () => {
  const [lost, next] = [await startServer(new PracticeNode()), await startServer(new PracticeNode())];
  // The app begins with the fastest.
  next.delayMs = 300;
  const settings = { ZANO_NODES: `${lost.url} ${next.url}` };
  const app = await startApp({ wallets: ['zano'], settings, width: 360 });
  await Promise.all([lost.stop(), next.stop()]);
  await app.configureEngine('zano', { lostNodes: 'all' });
  await app.enterPin(readyPin);
  await app.key('home_sync_chip').filter({ hasText: 'Connecting' }).tap();
  await app.advanceClock(15_000);
  await app.text("The Zano network can't be reached").waitFor({ timeout: 20_000 });
  expect(await app.overflow()).toEqual([]);
  await next.start();
  // Matches the server that has just started: one node stays lost, so the switch can only end at
  // the other.
  await app.configureEngine('zano', { lostNodes: [lost.url] });
  await app.key('sync_details_switch_node').tap();
  await app.text(`Now using ${next.address}`).waitFor();
  await app.shows('sync_details_title', 'Up to date');
});

/*
 * Changes the Bitcoin node through the settings and proves each change with a real payment. Four
 * servers share one local chain, and those the wallet should no longer need are stopped before
 * each payment, so it can arrive only through the node that the screen names.
 */
import { expect, test } from 'vitest';
import { ElectrumServer } from '../practice/bitcoin/electrum_server';
import { LocalChain } from '../practice/bitcoin/local_chain/local_chain';
import { startServer } from '../practice/servers/start_server';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

test('another node is chosen, typed in and removed, and payments arrive wherever the screen says', async () => {
  const chain = new LocalChain();
  const startNode = () => startServer(new ElectrumServer(chain));
  const [first, second, own] = [await startNode(), await startNode(), await startNode()];
  const foreign = await startNode();
  // This server stands for a typed address that answers but belongs to another network, so the app
  // has to turn it down.
  foreign.isOnWrongChain = true;
  const settings = { BTC_NODES: `${first.url} ${second.url}` };
  const app = await startApp({ wallets: ['bitcoin'], settings, width: 360 });
  await app.enterPin(readyPin);
  const address = await app.addressOf('Bitcoin');

  const openNodes = async () => {
    await app.key('home_header_settings').tap();
    await app.key('settings_nodes').tap();
  };
  // Goes back twice, from the nodes through the settings to the home screen, then pays and
  // dismisses the notice. Call it only with the node list open.
  const isPaid = async () => {
    await app.back();
    await app.back();
    chain.pay(address, 50_000n);
    await app.key('incoming_payment_done').tap();
  };
  const addTyped = async (text: string) => {
    await app.key('node_custom_field').fill(text);
    await app.key('node_custom_add').tap();
  };
  const isChosen = (key: string) => app.key(key).getAttribute('aria-pressed');

  await openNodes();
  expect(await isChosen('node_automatic')).toBe('true');
  await app.shows(`node_${second.address}`, / ms$/);
  await app.key(`node_${second.address}`).tap();
  await app.text(`Now using ${second.address}`).waitFor();
  expect([await isChosen('node_automatic'), await isChosen(`node_${second.address}`)]).toEqual([
    'false',
    'true',
  ]);
  // With the first preset gone, the payment has to come through the chosen second one.
  await first.stop();
  await isPaid();

  await openNodes();
  await app.shows(`node_${first.address}`, 'Unreachable');
  await addTyped(foreign.url);
  await app.text('That server is on another network').waitFor();
  // A refused server must leave no row behind, and the earlier choice must still stand.
  expect(await app.key(`node_${foreign.address}`).count()).toBe(0);
  expect(await isChosen(`node_${second.address}`)).toBe('true');
  await addTyped(own.url);
  await app.text(`Now using ${own.address}`).waitFor();
  expect(await app.overflow()).toEqual([]);
  await second.stop();
  await isPaid();

  await first.start();
  await openNodes();
  await app.key(`node_remove_${own.address}`).tap();
  await app.text(`Removed ${own.address}`).waitFor();
  await app.shows(`node_${first.address}`, 'Active');
  expect(await isChosen('node_automatic')).toBe('true');
  // Now only the first preset is left on the right chain, so automatic choice must have gone back
  // to it.
  await own.stop();
  await isPaid();
  // Three payments of 50,000 satoshis make 150,000, which is 0.0015 BTC.
  await app.shows('home_assets', '0.0015 BTC');
});

/*
 * Runs the shared lost-payment test for Ethereum and Tron, then plays through one more case on
 * Ethereum: the node answers a transaction with an error, and the app is killed. While the app is
 * down, that transaction is put on the chain, so ordering the same payment again must bring the
 * first one to light instead of paying twice.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { RpcError } from '../practice/servers/json_rpc';
import { startEthereumChain } from './chains/ethereum';
import { startTronChain } from './chains/tron';
import { orderThree } from './driver/order_three';
import { pullDown } from './driver/pull_down';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';
import { testLostPayment } from './driver/test_lost_payment';

testLostPayment(CoinType.ethereum, startEthereumChain);
testLostPayment(CoinType.tron, startTronChain);

test('what the network has, though its node refused it, is not paid again after a restart', async () => {
  const { chain, node, of, settings } = await startEthereumChain();
  const { fund, payee, received } = of();
  const app = await startApp({ wallets: ['ethereum'], settings, width: 360, reducesMotion: true });
  await app.enterPin(readyPin);
  await app.putAwayPayments();
  await fund(await app.addressOf('Ethereum'), 10n ** 19n);
  await app.overflow();
  await pullDown(app);
  await app.shows('home_assets', /10 ETH/);
  await orderThree(app, payee);
  const send = 'eth_sendRawTransaction';
  let taken = '';
  node.methods[send] = (params) => {
    // Kept before the throw, because the same signed bytes are sent later from outside the app.
    taken = String(params);
    throw new RpcError(-32000, 'txpool is full');
  };
  await app.key('send_confirm').tap();
  await app.key('send_review_failure').waitFor();
  delete node.methods[send];
  await app.kill();
  await chain.call(send, taken);
  await app.start();
  await app.enterPin(readyPin);
  await app.overflow();
  await orderThree(app, payee);
  await app.text('did go out after all').waitFor();
  await chain.mine();
  // Three coins at 18 decimals; a second payment would make it 6n * 10n ** 18n.
  expect(await received()).toBe(3n * 10n ** 18n);
});

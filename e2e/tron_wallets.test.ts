import { expect, test } from 'vitest';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';
import { orderThree, takePayment, testTokenWallets } from './driver/test_token_wallets';
import { startTron } from './servers/start_tron';

const stranger = 'TUEZSdKsoDHQMeZwihtdoBiN46zxhGWYdH';
const sending = '/wallet/broadcasthex';

testTokenWallets({
  coin: 'tron',
  name: 'TRON',
  coins: { amount: 100_000_000n, text: '100 TRX' },
  usdt: 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t',
  freeAddress: 'TBRop8PopYu8atWWez3g3ueVtSpsr4Rk59',
  stranger,
  sending,
  start: startTron,
  // Nothing on this chain keeps the same payment from being made a second time, but the wallet does.
  async onDoubt(app) {
    await app.key('send_review').tap();
    await app.key('send_confirm').tap();
    await app.text('Sent!').waitFor();
  },
});

test('a payment without an answer is not made again after a crash, as long as it may arrive', async () => {
  const { chain, node, settings } = await startTron();
  const app = await startApp({ wallets: ['tron'], settings, width: 360 });
  await app.enterPin(readyPin);
  chain.pay(await app.addressOf('TRON'), 100_000_000n);
  await chain.mine();
  await takePayment(app);
  node.faults = { [sending]: { losesAnswer: true } };
  await orderThree(app, 'TRX', stranger);
  await app.key('send_confirm').tap();
  await app.text("it's unclear whether this transfer went through").waitFor({ timeout: 20_000 });
  node.faults = {};
  node.requests.length = 0;
  await app.kill();

  await app.start();
  await app.enterPin(readyPin);
  await orderThree(app, 'TRX', stranger);
  await app.text('You sent the same payment a few minutes ago').waitFor();
  expect(await app.overflow()).toEqual([]);
  expect(node.requests).not.toContain(sending);
});

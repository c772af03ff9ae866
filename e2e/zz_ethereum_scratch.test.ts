import { test } from 'vitest';
import { pullDown } from './driver/pull_down';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';
import { startEthereum } from './servers/start_ethereum';
test('scratch', async () => {
  const { chain, node, settings } = await startEthereum();
  const app = await startApp({ wallets: ['ethereum', 'ethereum'], settings, width: 360 });
  await app.enterPin(readyPin);
  const payee = await app.addressOf('Ethereum');
    await app.key('floating_tab_1').tap();
    await app.page.locator('[data-key^="wallet_row_"]:not([data-key="wallet_row_active"])').tap();
  await new Promise((r) => setTimeout(r, 2000));
  const payer = await app.addressOf('Ethereum');
  console.log(payee, payer, node.requests.length);
  await chain.pay(payer, 10n ** 17n);
  await chain.mine();
  await app.advanceClock(3_000);
  await pullDown(app);
  for (let i = 0; i < 12; i++) {
    await new Promise((r) => setTimeout(r, 2000));
    console.log(i, node.requests.length, node.requests.slice(-3), (await app.key('home_assets').innerText()).replaceAll('\n', ' '));
  }
});

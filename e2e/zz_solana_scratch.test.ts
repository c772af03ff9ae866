import { test } from 'vitest';
import { startApp } from './driver/start_app';
import { startSolana } from './servers/start_solana';
import { readyPin } from './driver/ready_folder';
test('x', async () => {
  const { chain, node, helius, settings } = await startSolana();
  const app = await startApp({ settings, width: 360, wallets: ['solana'] });
  await app.enterPin(readyPin);
  const address = await app.addressOf('Solana');
  await new Promise((r) => setTimeout(r, 2000));
  console.log(node.requests.length, node.updates?.addresses, address, JSON.stringify(node.requests).slice(0, 3000));
  console.log(await app.page.evaluate(async (url) => {
    try {
      const c = await (window as any).device.webSockets.connect({ url, openTimeout: 10000, pingInterval: 30000 });
      return 'ok ' + typeof c;
    } catch (error) { return String((error as Error).stack) + JSON.stringify(error); }
  }, node.url.replace('http', 'ws')), node.url);
  chain.pay(address, 500_000_000n);
  await new Promise((r) => setTimeout(r, 4000));
  console.log(node.requests.length, JSON.stringify(node.requests).slice(-2000), JSON.stringify(helius.requests).slice(0, 500));
  console.log(app.log.join("\n").slice(-3000));
});

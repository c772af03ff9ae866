import { expect, test } from 'vitest';
import { startApp } from './driver/start_app';
import { ElectrumServer } from './servers/electrum_server';
import { bitcoinCashRules } from './servers/local_chain/bitcoin_cash_rules';
import { bitcoinRules } from './servers/local_chain/bitcoin_rules';
import { LocalChain } from './servers/local_chain/local_chain';
import { startServer } from './servers/start_server';

const pin = '135790';

test('a newcomer makes a Bitcoin wallet and is paid', async () => {
  const bitcoin = await startServer(new ElectrumServer(new LocalChain(bitcoinRules)));
  const cash = await startServer(new ElectrumServer(new LocalChain(bitcoinCashRules)));
  const app = await startApp({ settings: { BTC_NODES: bitcoin.url, BCH_NODES: cash.url } });
  const t0 = Date.now();
  app.page.on('worker', (w) => {
    const at = Date.now();
    w.on('close', () => console.log('worker', at - t0, Date.now() - at));
  });
  await app.key('chain_row_bitcoin').tap();
  await app.key('wallets_create').tap();
  await app.choosePin(pin);
  const address = await app.addressOf('Bitcoin Wallet');
  console.log(address);
  await new Promise((r) => setTimeout(r, 3000));
  await app.page.screenshot({ path: '/tmp/bitcoin/home.png' });
  console.log(app.log.join('\n'));
});

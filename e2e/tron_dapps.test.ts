import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { startTronChain } from './chains/tron';
import { serveSite } from './driver/serve_site';
import { testHostileApp } from './driver/test_hostile_app';
import { testWebApp } from './driver/test_web_app';
import { visit } from './driver/visit';
import { comeBackTo, connectPage, startWebAppUser } from './driver/web_app_user';

const site = serveSite('tron', 'hostile_tron');
const usdt = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';
const garden = 'TBRop8PopYu8atWWez3g3ueVtSpsr4Rk59';

testWebApp(site, {
  coin: CoinType.tron,
  keys: 'tron',
  start: startTronChain,
  payment: 'sendRawTransaction',
});

test("a web app that knows only the wallet's TronWeb reads the chain, pays in a token and adds one", async () => {
  const started = await startTronChain();
  await started.chain.addToken(garden, { name: 'Garden Coin', symbol: 'GARDEN', decimals: 18 });
  const { address, app, chain } = await startWebAppUser(started, CoinType.tron);
  started.chain.mint(usdt, address, 5_000_000n);
  started.chain.pay(address, 50_000_000n);
  await chain.mine();
  await visit(app, site.page('/tron'));
  await connectPage(app, 'tron');

  await app.webPage.inside(`(() => {
    window.dollars = tronWeb.contract([
      { type: 'function', name: 'balanceOf', stateMutability: 'view',
        inputs: [{ name: 'owner', type: 'address' }], outputs: [{ type: 'uint256' }] },
      { type: 'function', name: 'transfer', stateMutability: 'nonpayable',
        inputs: [{ name: 'to', type: 'address' }, { name: 'amount', type: 'uint256' }], outputs: [] },
    ], '${usdt}');
    const show = (answer) => { document.title = answer };
    window.ask = (question) => void question.then(show, show);
    window.pay = () =>
      ask(dollars.transfer('${chain.payee}', 1_500_000).send({ txLocal: true, feeLimit: 100_000_000 }));
    pay();
  })()`);
  await app.shows('tron_tx_amount', '1.5 USDT');
  await app.key('tron_tx_approve').tap();
  await expect.poll(() => app.webPage.inside('document.title')).toMatch(/^[\da-f]{64}$/);
  await chain.mine();
  await app.key('tron_tx_approve').waitFor({ state: 'detached' });
  await app.webPage.inside('pay()');
  await app.shows('tron_tx_signed_before', 'it has arrived');
  await app.key('tron_tx_reject').tap();
  const received = `dollars.balanceOf('${chain.payee}').call().then(String)`;
  expect(await app.webPage.inside(received)).toBe('1500000');

  await app.webPage.inside(
    `ask(tron.request({ method: 'wallet_watchAsset', params: { type: 'trc20', options: { address: '${garden}' } } }))`,
  );
  await app.shows('tron_watch', 'GARDEN');
  expect(await app.overflow()).toEqual([]);
  await app.key('tron_watch_approve').tap();
  await expect.poll(() => app.webPage.inside('document.title')).toBe('true');
});

test('a page that has lost the answer asks again after a crash: the person reads that they have signed the same', async () => {
  const started = await startTronChain();
  const { app, chain } = await startWebAppUser(started, CoinType.tron);
  const page = site.page(`/tron#node=${started.node.url}&to=${chain.payee}`);
  await visit(app, page);
  await connectPage(app, 'tron');
  started.node.faults = { '/wallet/broadcasttransaction': { losesAnswer: true } };
  await app.webPage.tap('sendRawTransaction');
  await app.key('tron_tx_approve').tap();
  await app.webPage.says('sendRawTransaction_answer').not.toContain('Waiting');
  await app.kill();

  started.node.faults = {};
  await chain.mine();
  await comeBackTo(app, page);
  await app.webPage.says('account').toContain('Connected');
  await app.webPage.tap('sendRawTransaction');
  await app.shows('tron_tx_signed_before', 'it has arrived');
  await app.key('tron_tx_reject').tap();
  await chain.mine();
  expect(await chain.received()).toBe(100_000n);
});

testHostileApp(site, {
  coin: CoinType.tron,
  keys: 'tron',
  start: startTronChain,
  little: { text: '0.000001 TRX', amount: 1n },
  async prepare({ chain }, address) {
    chain.mint(usdt, address, 5_000_000n);
    chain.pay(address, 50_000_000n); // Calls cost more than payments.
    await chain.mine();
  },
  tricks: [
    { button: 'hide a payment', sheet: 'tron_tx', says: '1 USDT', end: 'tron_tx_reject' },
    {
      button: 'hide an allowance',
      sheet: 'tron_tx',
      says: 'could move all of your USDT',
      end: 'tron_tx_reject',
    },
  ],
});

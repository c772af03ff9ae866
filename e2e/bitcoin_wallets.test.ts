/*
 * Creates a wallet, pays it on a local chain, and looks for the same money after a crash and again
 * on an empty phone. The chain and its server live through all of it, while the app is killed,
 * started and finally reset. Just the phrase, read before the crash, is carried over to the empty
 * phone.
 */
import { expect, test } from 'vitest';
import { ElectrumServer } from '../practice/bitcoin/electrum_server';
import { bitcoinCashRules } from '../practice/bitcoin/local_chain/bitcoin_cash_rules';
import { bitcoinRules } from '../practice/bitcoin/local_chain/bitcoin_rules';
import { LocalChain } from '../practice/bitcoin/local_chain/local_chain';
import { startServer } from '../practice/servers/start_server';
import { restoreFrom, revealPhrase } from './driver/phrases';
import { startApp } from './driver/start_app';

const pin = '135790';

test.each([
  { coin: 'bitcoin', name: 'Bitcoin', ticker: 'BTC', rules: bitcoinRules },
  { coin: 'bitcoinCash', name: 'Bitcoin Cash', ticker: 'BCH', rules: bitcoinCashRules },
])(
  'a new $name wallet is paid, and has its coins again after a crash and on an empty phone',
  async (chosen) => {
    const { coin, name, rules, ticker } = chosen;
    const { chain, url } = await startServer(new ElectrumServer(new LocalChain(rules)));
    const app = await startApp({ settings: { [`${ticker}_NODES`]: url }, width: 360, reducesMotion: true });
    // 50,000 units at 8 decimals; the three stages of the test expect the same balance.
    const seesMoney = () => app.shows('home_assets', `0.0005 ${ticker}`);
    await app.key(`chain_row_${coin}`).tap();
    await app.key('wallets_create').tap();
    await app.choosePin(pin);
    const address = await app.addressOf(name);
    await app.showsName(`${name} Wallet`);
    chain.pay(address, 50_000n);
    await app.key('incoming_payment_done').tap();
    await seesMoney();
    await app.key('backup_prompt_show_seed').tap();
    // Read now, because after startAnew the app no longer has it.
    const phrase = await revealPhrase(app, pin);
    await app.kill();

    await app.start();
    await app.enterPin(pin);
    await seesMoney();
    // The payment was unconfirmed until here; six blocks are mined so that its row stops counting
    // confirmations.
    chain.mine(6);
    await app.key('home_view_all').tap();
    const payment = app.page.locator('[data-route="history"] [data-key^="tx_row_"]');
    await payment.filter({ hasText: `+0.0005 ${ticker}` }).waitFor();
    // Polled, since the row may be drawn before the app has heard of the new blocks.
    await expect.poll(() => payment.innerText()).not.toContain('confirmations');

    await app.startAnew();
    await app.key(`chain_row_${coin}`).tap();
    // The address is not given again: the wallet has to find its money from the phrase alone.
    await restoreFrom(app, phrase);
    await app.choosePin(pin);
    await seesMoney();
  },
);

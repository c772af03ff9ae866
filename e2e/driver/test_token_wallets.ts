import { expect, test } from 'vitest';
import type { CoinName } from '#/core/coins/coin_type';
import type { HttpServer } from '../../practice/servers/http_server';
import type { App } from './app';
import { orderThree } from './order_three';
import { restoreFrom, revealPhrase } from './phrases';
import { pullDown } from './pull_down';
import { readyPin } from './ready_folder';
import { startApp } from './start_app';

const pin = '135790';

/** Of a local chain, whose payments wait for a block. */
interface Chain {
  pay(address: string, amount: bigint): unknown;
  mint(contract: string, address: string, amount: bigint): unknown;
  mine(count?: number): Promise<void>;
  refuse(contract: string, reason: string): unknown;
  addToken(contract: string, token: { name: string; symbol: string; decimals: number }): unknown;
}

interface TokenChain {
  readonly coin: CoinName;
  readonly name: string;
  /** What a wallet gets of the chain's own coin, in atomic units and as the app writes it. */
  readonly coins: { readonly amount: bigint; readonly text: string };
  readonly usdt: string;
  /** Where there is nothing yet. */
  readonly freeAddress: string;
  readonly stranger: string;
  /** What a node is asked to do with a payment, as in its `requests`. */
  readonly sending: string;
  readonly start: () => Promise<{
    readonly chain: Chain;
    readonly node: HttpServer;
    readonly settings: Readonly<Record<string, string>>;
  }>;
}

/** Walks with the wallets of a chain with tokens. Each chain has its own file, so that they run side by side. */
export function testTokenWallets(tokenChain: TokenChain): void {
  const { coin, coins, freeAddress, name, sending, start, stranger, usdt } = tokenChain;

  /** Pays the wallet in view, and 25 or so many dollars with it. */
  const fund = async (app: App, chain: Chain, token = usdt, amount = 25_000_000n): Promise<string> => {
    const address = await app.addressOf(name);
    await chain.pay(address, coins.amount);
    await chain.mint(token, address, amount);
    await chain.mine();
    await takePayment(app);
    return address;
  };

  test('a new wallet is paid coins and tokens, and has them again after a crash and on an empty phone', async () => {
    const { chain, settings } = await start();
    const app = await startApp({ settings, width: 360, reducesMotion: true });
    const sees = (text: string) => app.key('home_assets').filter({ hasText: text }).waitFor();
    await app.key(`chain_row_${coin}`).tap();
    await app.key('wallets_create').tap();
    await app.choosePin(pin);
    const address = await fund(app, chain);
    await sees(coins.text);
    await sees('25 USDT');
    await app.key('backup_prompt_show_seed').tap();
    const phrase = await revealPhrase(app, pin);
    await app.kill();

    await app.start();
    await app.enterPin(pin);
    await sees(coins.text);
    await app.key('home_view_all').tap();
    const rows = app.page.locator('[data-route="history"] [data-key^="tx_row_"]');
    await rows.filter({ hasText: `+${coins.text}` }).waitFor();
    await rows.filter({ hasText: '+25 USDT' }).waitFor();
    expect(await app.overflow()).toEqual([]);

    await app.startAnew();
    await app.key(`chain_row_${coin}`).tap();
    await restoreFrom(app, phrase);
    await app.choosePin(pin);
    await sees('25 USDT');
    expect(await app.addressOf(name)).toBe(address);
  });

  test('one wallet pays another in dollars and follows the payment until it is final', async () => {
    const { chain, settings } = await start();
    const app = await startApp({ wallets: [coin, coin], settings, width: 360, reducesMotion: true });
    await app.enterPin(readyPin);
    const payee = await app.addressOf(name);
    await app.key('floating_tab_1').tap();
    await app.page.locator('[data-key^="wallet_row_"]:not([data-key="wallet_row_active"])').tap();
    await expect.poll(() => app.addressOf(name)).not.toBe(payee);
    await fund(app, chain);

    await orderThree(app, payee, 'USDT');
    await app.key('send_review_amount').filter({ hasText: '3' }).waitFor();
    expect(await app.overflow()).toEqual([]);
    await app.key('send_confirm').tap();
    await app.text('Sent!').waitFor();
    await chain.mine(20);
    await app.advanceClock(15_000);
    await app.text('Fully confirmed').waitFor({ timeout: 30_000 });
  });

  test('a token that the app does not know is added, and its refusal is read before anything is sent', async () => {
    const { chain, node, settings } = await start();
    await chain.addToken(freeAddress, { name: 'Garden Coin', symbol: 'GARDEN', decimals: 18 });
    await chain.mine();
    const app = await startApp({ wallets: [coin], settings, width: 360, reducesMotion: true });
    await app.enterPin(readyPin);
    await fund(app, chain, freeAddress, 5n * 10n ** 18n);

    await app.key('home_manage_assets').tap();
    await app.key('manage_assets_add').tap();
    await app.key('add_token_address').fill(freeAddress);
    await app.page.keyboard.press('Enter');
    await app.key('add_token_preview').filter({ hasText: 'Garden Coin' }).waitFor();
    expect(await app.overflow()).toEqual([]);
    await app.key('add_token_confirm').tap();
    await app.key('push_header_back').tap();
    await app.key('home_assets').filter({ hasText: '5 GARDEN' }).waitFor();
    await app.key('incoming_payment_done').tap(); // It was kept back as long as the token could be an advertisement.

    await chain.refuse(freeAddress, 'This token is frozen');
    await chain.mine();
    await orderThree(app, stranger, 'GARDEN');
    await app.text('The network refused this transfer.').waitFor();
    expect(node.requests).not.toContain(sending);
  });

  test('when the answer to a payment is lost and the host is killed, the payment shows and was made once', async () => {
    const { chain, node, settings } = await start();
    const app = await startApp({ wallets: [coin], settings, width: 360, reducesMotion: true });
    await app.enterPin(readyPin);
    await fund(app, chain);
    node.faults = { [sending]: { losesAnswer: true } };
    await orderThree(app, stranger, 'USDT');
    await app.key('send_confirm').tap();
    await app.text("it's unclear whether this transfer went through").waitFor({ timeout: 20_000 });
    node.faults = {};
    await app.text('22 available').waitFor();
    await app.kill();

    await chain.mine();
    await app.start();
    await app.enterPin(readyPin);
    await app.key('home_assets').filter({ hasText: '22 USDT' }).waitFor();
    await orderThree(app, stranger, 'USDT');
    await app.text('did go out after all').waitFor();
    expect(await app.overflow()).toEqual([]);
    await app.page.goBack();
    await app.key('home_view_all').tap();
    const payments = app.page
      .locator('[data-route="history"] [data-key^="tx_row_"]')
      .filter({ hasText: '-3 USDT' });
    await payments.waitFor();
    expect(await payments.count()).toBe(1);
  });
}

/** Looks for the payment that has just come. */
export async function takePayment(app: App): Promise<void> {
  await app.advanceClock(3_000); // Until then the activity that was read before counts as new.
  await app.overflow(); // Waits until the page has come to rest.
  await pullDown(app);
  await app.key('incoming_payment_done').tap();
}

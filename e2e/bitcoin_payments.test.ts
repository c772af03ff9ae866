/*
 * Pays twice from a wallet on a local chain, through the app's screens, for each of two coins. The
 * first payment is cut off by a crash while the server keeps silent, and must arrive exactly once
 * after the restart; the second sends all that is left. What the app shows is compared with fixed
 * amounts, and what arrived is read from the chain itself, so that a wrong display and a wrong
 * payment can't hide each other.
 */
import { expect, test } from 'vitest';
import type { CoinName } from '#/core/coins/coin_type';
import { decimalToAtomic } from '#/core/money/decimal_to_atomic';
import { ElectrumServer } from '../practice/bitcoin/electrum_server';
import { bitcoinCashRules } from '../practice/bitcoin/local_chain/bitcoin_cash_rules';
import { bitcoinRules } from '../practice/bitcoin/local_chain/bitcoin_rules';
import type { ChainRules } from '../practice/bitcoin/local_chain/chain_rules';
import { LocalChain } from '../practice/bitcoin/local_chain/local_chain';
import { startServer } from '../practice/servers/start_server';
import type { App } from './driver/app';
import { enterPayee } from './driver/enter_payee';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

interface Case {
  readonly coin: CoinName;
  readonly name: string;
  readonly ticker: string;
  readonly rules: ChainRules;
  readonly payee: string;
  /** What the review of each payment says: what arrives, its fee and their sum. */
  readonly part: readonly [string, string, string];
  readonly rest: readonly [string, string, string];
}

/**
 * The figures hang together: 0.002 − 0.00051128 leaves 0.00148872 BTC, which is the sum of the
 * second payment. For BCH, 0.002 − 0.00050225 leaves 0.00149775. If a fee changes in part, the
 * amounts in rest change with it.
 */
const cases: readonly Case[] = [
  {
    coin: 'bitcoin',
    name: 'Bitcoin',
    ticker: 'BTC',
    rules: bitcoinRules,
    payee: 'bc1qar0srrr7xfkvy5l643lydnw9re59gtzzwf5mdq',
    part: ['0.0005', '0.00001128', '0.00051128'],
    rest: ['0.00147992', '0.0000088', '0.00148872'],
  },
  {
    coin: 'bitcoinCash',
    name: 'Bitcoin Cash',
    ticker: 'BCH',
    rules: bitcoinCashRules,
    payee: 'bitcoincash:qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a',
    part: ['0.0005', '0.00000225', '0.00050225'],
    rest: ['0.00149584', '0.00000191', '0.00149775'],
  },
];

/** A wallet with 0.002 coins, which a block has confirmed. */
async function startPaid({ coin, name, rules, ticker }: Case) {
  // The server starts first, because the app is given its address in the settings.
  const server = await startServer(new ElectrumServer(new LocalChain(rules)));
  const app = await startApp({
    wallets: [coin],
    settings: { [`${ticker}_NODES`]: server.url },
    width: 360,
    reducesMotion: true,
  });
  await app.enterPin(readyPin);
  // With 8 decimals, 200,000 units are 0.002 coins.
  server.chain.pay(await app.addressOf(name), 200_000n);
  server.chain.mine();
  await app.key('incoming_payment_done').tap();
  return { app, server };
}

/** Fills in a payment and reads its review. */
async function review(
  app: App,
  { payee, ticker }: Case,
  keys: readonly string[],
  [amount, fee, total]: Case['part'],
): Promise<void> {
  await app.key('home_send').tap();
  await enterPayee(app, payee);
  for (const key of keys) {
    await app.key(key).tap();
  }
  await app.key('send_review').tap();
  await app.shows('send_review_amount', amount);
  await app.shows('send_review_fee', `${fee} ${ticker}`);
  await app.shows('send_review_total', `${total} ${ticker}`);
}

/**
 * Turns the amount into key names: "0.0005" gives keypad_0, keypad_dot, three times keypad_0, and
 * keypad_5.
 */
const part = [...'0.0005'].map((key) => `keypad_${key === '.' ? 'dot' : key}`);

/** What the payee was paid, whatever the app says. */
function arrivals({ chain }: ElectrumServer, payee: string): bigint[] {
  return chain.paymentsTo(payee).map(({ amount }) => amount);
}

test.each(cases)(
  'a $name wallet pays a part, once in spite of a crash, and then the rest',
  async (chosen) => {
    const { payee, ticker } = chosen;
    const { app, server } = await startPaid(chosen);
    await review(app, chosen, part, chosen.part);
    // Silence has to begin before the tap, or the payment could be answered before the crash.
    server.isSilent = true;
    // Remembers how many requests came before, so that the slice below looks at new ones alone.
    const asked = server.requests.length;
    await app.key('send_confirm').tap();
    // A connection of its own, which the payment gets once it is recorded.
    await expect.poll(() => server.requests.slice(asked)).toContain('server.version');
    await app.kill();
    server.isSilent = false;
    // Nothing has reached the payee yet, so whatever arrives later was sent after the restart.
    expect(arrivals(server, payee)).toEqual([]);

    await app.start();
    await app.enterPin(readyPin);
    await app.text('whether it went through').waitFor();
    await app.page.getByRole('button', { name: 'Activity' }).tap();
    const payment = app.page.locator('[data-route="history"] [data-key^="tx_row_"]');
    await payment.filter({ hasText: `-0.0005 ${ticker}` }).waitFor();
    // A list with a single entry: a payment sent twice would show up as two.
    await expect.poll(() => arrivals(server, payee)).toEqual([50_000n]);
    await app.back();
    // The balance left equals the sum of the next payment, amount and fee together.
    await app.shows('home_assets', `${chosen.rest[2]} ${ticker}`);

    // One key fills in the largest amount, so no digits are typed.
    await review(app, chosen, ['send_max'], chosen.rest);
    await app.key('send_confirm').tap();
    await app.shows('send_success_fee', `${chosen.rest[1]} ${ticker}`);
    await app.key('send_success_done').tap();
    // The lookbehind accepts a zero that stands alone; the last zero of "10" or "0.10" does not
    // match.
    await app.shows('home_assets', new RegExp(`(?<![.\\d])0 ${ticker}`));
    // Back to the smallest units: 0.0005 becomes 50,000 and 0.00147992 becomes 147,992.
    const sent = [chosen.part, chosen.rest].map(([amount]) => decimalToAtomic(amount, 8));
    expect(arrivals(server, payee)).toEqual(sent);
  },
);

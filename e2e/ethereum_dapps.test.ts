/*
 * Lets web pages ask an Ethereum wallet for connections, signatures, tokens and payments, and
 * checks both what the owner reads on the sheets and what the page is told. Two sets of shared
 * tests take the chain and the pages from here, one for a well-behaved page and one for a page
 * full of tricks. The two tests in between cover a published page, and a payment whose answer gets
 * lost. Sheets have to be approved or rejected before the page hears its answer, so taps on the
 * page and in the app take turns.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { oldToken, oldTokenCode } from '../practice/ethereum/old_token';
import { startEthereumChain } from './chains/ethereum';
import { lock } from './driver/duress';
import { serveSite } from './driver/serve_site';
import { testHostileApp } from './driver/test_hostile_app';
import { testWebApp } from './driver/test_web_app';
import { visit } from './driver/visit';
import { comeBackTo, connectPage, startWebAppUser } from './driver/web_app_user';

const site = serveSite('ethereum', 'hostile_ethereum');
const usdt = '0xdAC17F958D2ee523a2206206994597C13D831ec7';
const garden = '0x1000000000000000000000000000000000000001';

testWebApp(site, {
  coin: CoinType.ethereum,
  keys: 'eth',
  start: startEthereumChain,
  payment: 'sendTransaction',
});

test('a published web app connects, has typed data signed, adds a token and is paid', async () => {
  const started = await startEthereumChain();
  // The contract has to exist before the page offers the token, since the sheet shows the name
  // that the chain knows.
  await started.chain.addToken(garden, { name: 'Garden Coin', symbol: 'GARDEN', decimals: 18 });
  const { address, app, chain, received } = await startWebAppUser(started, CoinType.ethereum);
  // Writes into fields of the page by their id. The values travel as JSON inside the script, so
  // quotes in them do no harm.
  const fill = (values: Readonly<Record<string, string>>) =>
    app.webPage.inside(
      `Object.entries(${JSON.stringify(values)}).forEach(([id, value]) => { document.getElementById(id).value = value })`,
    );
  await visit(app, site.page('/stranger/'));
  await app.webPage.says('connectButton').toBe('Connect');
  await app.webPage.tap('connectButton');
  await app.key('eth_connect_approve').tap();
  await app.webPage.says('accounts').toBe(address.toLowerCase());

  await app.webPage.tap('signTypedDataV4');
  await app.shows('eth_sign', 'Hello, Bob!');
  expect(await app.overflow()).toEqual([]);
  await app.key('eth_sign_approve').tap();
  await app.webPage.says('signTypedDataV4Result').toMatch(/^0x/);
  await app.webPage.tap('signTypedDataV4Verify');
  // The page works out the signer from the signature, so this shows that the connected account has
  // signed just this data.
  await app.webPage.says('signTypedDataV4VerifyResult').toBe(address.toLowerCase());

  // The page claims another symbol and other decimals than the contract has. The sheet must go by
  // the contract and say GARDEN, not ETH.
  await fill({ eip747ContractAddress: garden, eip747Symbol: 'ETH', eip747Decimals: '0' });
  await app.webPage.tap('eip747WatchButton');
  await app.shows('eth_watch', 'GARDEN');
  expect(await app.overflow()).toEqual([]);
  await app.key('eth_watch_approve').tap();
  await app.webPage.says('eip747Status').toContain('successfully');

  await fill({ toInput: chain.payee, amountInput: `${10n ** 18n}` });
  await app.webPage.tap('submitForm');
  await app.shows('eth_tx_amount', '1 ETH');
  await app.key('eth_tx_approve').tap();
  // Each look mines a block first, so the payment needs no block of its own before.
  await expect.poll(received).toBe(10n ** 18n);
});

test('page and person learn that a payment may have left, and it is made once, whoever asks again after a crash', async () => {
  const started = await startEthereumChain();
  const { app, chain, received } = await startWebAppUser(started, CoinType.ethereum);
  const page = site.page(`/ethereum#node=${started.node.url}&to=${chain.payee}`);
  const pay = () => app.webPage.tap('signer.sendTransaction');
  // A notice has to be closed and out of sight before the page below can be tapped again.
  const readNotice = async (text: string) => {
    await app.shows('eth_notice', text);
    await app.key('eth_notice_ok').tap();
    await app.overflow(); // Waits until it is out of sight.
  };
  await visit(app, page);
  await connectPage(app, 'eth');
  // From here on the answers of the chain get lost, so the app can't know whether the payment has
  // left.
  chain.loseAnswers();
  await pay();
  await app.key('eth_tx_approve').tap();
  await readNotice("it's unclear whether this transfer went through");
  // The page gets the hash of the transaction all the same, 32 bytes as 64 digits, and can look
  // for it itself.
  await app.webPage.says('signer.sendTransaction_answer').toMatch(/^0x\w{64}$/);
  chain.findAnswers();
  // Asking again must not pay again. Now that answers arrive, the app finds the first payment, and
  // tells both the person and the page.
  await pay();
  await readNotice('did go out after all');
  await app.webPage.says('signer.sendTransaction_answer').toContain('did go out after all');
  await app.kill();

  await chain.mine();
  await comeBackTo(app, page);
  await app.webPage.says('account').toContain('Connected');
  await app.text('A payment was still being sent').waitFor();
  await app.advanceClock(20_000); // So that it is no longer in the way.
  // After the crash the first request is still answered with the old payment. Only the one after
  // it opens a new sheet.
  await pay();
  await readNotice('did go out after all');
  await pay();
  await app.key('eth_tx_approve').waitFor();
  // Locking takes the open sheet away unapproved, so this request adds no payment.
  await lock(app);
  await app.key('eth_tx_approve').waitFor({ state: 'detached' });
  // A tenth of an ETH is 10 to the power of 17 in the smallest unit. A second payment would make
  // it twice that.
  expect(await received()).toBe(10n ** 17n);
});

// For each trick the sheet has to say what the page tries to hide, and is then rejected. The
// little payment is of one smallest unit, which must be written out with all 18 decimals.
testHostileApp(site, {
  coin: CoinType.ethereum,
  keys: 'eth',
  start: startEthereumChain,
  little: { text: '0.000000000000000001 ETH', amount: 1n },
  async prepare({ chain }, address) {
    // U+202E turns the direction of writing, so these letters would read as "Garden Coin" and
    // "ETH" if it were obeyed. The sheet has to spell the sign out instead. The symbol is also
    // some 200 characters long, to try the layout.
    await chain.addToken(garden, {
      name: '\u202enioC nedraG',
      symbol: `\u202e${'HTE '.repeat(50)}`,
      decimals: 18,
    });
    await chain.putContract(oldToken, oldTokenCode, []);
    // USDT has 6 decimals, so the owner holds 5 USDT, enough for the hidden payment of 1.
    await chain.mint(usdt, address, 5_000_000n);
    await chain.mine();
  },
  tricks: [
    { button: 'hide a payment', sheet: 'eth_tx', says: '1 USDT', end: 'eth_tx_reject' },
    {
      button: 'have them collect their own tokens',
      sheet: 'eth_tx',
      says: '100000', // The old token answers each question with one, also that for its decimals.
      end: 'eth_tx_reject',
    },
    {
      button: 'hide an allowance',
      sheet: 'eth_tx',
      says: 'could move all of your USDT',
      end: 'eth_tx_reject',
    },
    { button: 'hide an allowance of an old token', sheet: 'eth_tx', says: 'Unlimited', end: 'eth_tx_reject' },
    {
      button: 'cut an allowance of an old token short',
      sheet: 'eth_tx',
      says: 'Unlimited',
      end: 'eth_tx_reject',
    },
    {
      button: 'sign what is not shown',
      sheet: 'eth_sign',
      says: /^(?!.*(Good day|costs nothing)).*spender/s,
      end: 'eth_sign_reject',
    },
    {
      button: 'hide a promise in a sign-in',
      sheet: 'eth_sign',
      says: 'I owe you a house.',
      end: 'eth_sign_reject',
    },
    {
      button: 'sign in elsewhere',
      sheet: 'eth_sign',
      says: 'for bank.example, not localhost',
      end: 'eth_sign_reject',
    },
    {
      button: 'add a token with a long name',
      sheet: 'eth_watch',
      says: '[U+202E]HTE',
      end: 'eth_watch_reject',
    },
  ],
});

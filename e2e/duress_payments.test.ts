import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { unusedSolanaAddress } from '#/core/wallet/solana/keys/unused_solana_address';
import zcashAccounts from '#/core/wallet/zcash/testing/zcash_accounts.json';
import { fundAddress as fundZano } from '../host/engines/zano/fund_address';
import { walletKeysOf } from '../host/engines/zano/wallet_keys';
import { fundAddress as fundZcash } from '../host/engines/zcash/pay_address';
import type { App } from './driver/app';
import { duressPin, setUpDuress } from './driver/duress';
import { openWallet } from './driver/open_wallet';
import { pullDown } from './driver/pull_down';
import { readyPin as realPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';
import { ElectrumServer } from './servers/electrum_server';
import { bitcoinCashRules } from './servers/local_chain/bitcoin_cash_rules';
import { bitcoinRules } from './servers/local_chain/bitcoin_rules';
import { LocalChain } from './servers/local_chain/local_chain';
import { startEthereum } from './servers/start_ethereum';
import { startServer } from './servers/start_server';
import { startSolana } from './servers/start_solana';
import { startTron } from './servers/start_tron';

async function payThree(app: App, payee: string): Promise<void> {
  await app.key('home_send').tap();
  await app.key('send_recipient_row').tap();
  await app.key('send_destination').fill(payee);
  await app.key('send_destination').press('Enter');
  await app.key('keypad_3').tap();
  await app.key('send_review').tap();
  await app.key('send_confirm').tap();
  await app.text('Sent!').waitFor({ timeout: 20_000 });
  const done = app.key('send_success_done');
  // The announcement of what came may be put away right before, and then a tap in the same place doesn't count.
  while (await done.isVisible()) {
    await done.tap();
    await app.overflow(); // Waits until the page has come to rest.
  }
}

// Payments of Monero need a program that few computers have.
test('decoys are paid and pay on every chain, and the real wallets know nothing of it', async () => {
  const bitcoin = await startServer(new ElectrumServer(new LocalChain(bitcoinRules)));
  const bitcoinCash = await startServer(new ElectrumServer(new LocalChain(bitcoinCashRules)));
  const [ethereum, tron, solana] = await Promise.all([startEthereum(), startTron(), startSolana()]);
  const nodes = { BTC_NODES: bitcoin.url, BCH_NODES: bitcoinCash.url };
  const app = await startApp({
    wallets: CoinType.values.map(({ name }) => name),
    settings: { ...ethereum.settings, ...tron.settings, ...solana.settings, ...nodes },
    width: 360,
  });
  await app.enterPin(realPin);
  await app.putAwayPayments();
  const real = await app.addressOf('Solana');
  await setUpDuress(app);
  await app.stop();
  await app.start();
  await app.enterPin(duressPin);
  expect(await app.addressOf('Solana')).not.toBe(real);

  const chains: ReadonlyArray<[CoinType, string, string, (address: string) => unknown]> = [
    [
      CoinType.zano,
      '5 tdUSD',
      walletKeysOf(new Uint8Array(32).fill(7)).address,
      async (address) => {
        await fundZano(app.dataFolder, address, '1', 'ZANO');
        await fundZano(app.dataFolder, address, '5', 'tdUSD');
      },
    ],
    [
      CoinType.bitcoin,
      '5 BTC',
      'bc1qar0srrr7xfkvy5l643lydnw9re59gtzzwf5mdq',
      (address) => {
        bitcoin.chain.pay(address, 500_000_000n);
        bitcoin.chain.mine();
      },
    ],
    [
      CoinType.bitcoinCash,
      '5 BCH',
      'bitcoincash:qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a',
      (address) => {
        bitcoinCash.chain.pay(address, 500_000_000n);
        bitcoinCash.chain.mine();
      },
    ],
    [
      CoinType.ethereum,
      '5 ETH',
      '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed',
      async (address) => {
        await ethereum.chain.pay(address, 5n * 10n ** 18n);
        await ethereum.chain.mine();
      },
    ],
    [
      CoinType.zcash,
      '5 ZEC',
      zcashAccounts[0]?.unifiedAddress ?? '',
      (address) => fundZcash(app.dataFolder, { address, amount: '5' }),
    ],
    [
      CoinType.tron,
      '5 TRX',
      'TUEZSdKsoDHQMeZwihtdoBiN46zxhGWYdH',
      async (address) => {
        tron.chain.pay(address, 5_000_000n);
        await tron.chain.mine();
      },
    ],
    [CoinType.solana, '5 SOL', unusedSolanaAddress(), (address) => solana.chain.pay(address, 5_000_000_000n)],
  ];
  for (const [coin, funds, payee, fund] of chains) {
    await fund(await openWallet(app, coin));
    await app.overflow(); // Waits until the page has come to rest.
    await pullDown(app);
    await app.shows('home_assets', funds, 20_000);
    await payThree(app, payee);
  }

  await app.stop();
  await app.start();
  await app.enterPin(realPin);
  expect(await app.addressOf('Solana')).toBe(real);
  await app.shows('home_assets', /(?<![.\d])0 SOL/);
  await app.key('home_view_all').tap();
  expect(await app.page.locator('[data-key^="tx_row_"]').count()).toBe(0);
}, 180_000);

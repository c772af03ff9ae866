import { fileURLToPath } from 'node:url';
import { build } from 'vite';
import { beforeAll, expect, test } from 'vitest';
import { sampleAddresses } from '#/features/contacts/testing/sample_contacts';
import { timeLastTapTo } from '../bench/time_last_tap_to';
import { PrivateMonerod } from '../host/engines/monero/testing/private_monerod';
import { readPhrase } from './driver/phrases';
import { startApp } from './driver/start_app';

const pin = '135790';
const project = fileURLToPath(new URL('../', import.meta.url));
const hostOfPrivateChain = `${project}dist/private_chain_host`;
/** The wallet looks for blocks every 10 s, and whoever shows them asks the wallet every 15 s. */
const newsMs = 60_000;

beforeAll(async () => {
  await build({
    configFile: `${project}vite.host.config.ts`,
    logLevel: 'error',
    build: {
      outDir: hostOfPrivateChain,
      rolldownOptions: { input: { monero_thread: 'host/engines/monero/testing/regtest_thread.ts' } },
    },
  });
  process.env.RIVEVIR_TEST_HOST = `${hostOfPrivateChain}/main.js`;
});

test('a Monero payment is reviewed in time, sent and followed until it is final', async ({
  onTestFinished,
}) => {
  const daemon = await PrivateMonerod.start();
  onTestFinished(() => daemon.stop());
  const app = await startApp({ settings: { XMR_NODES: `http://${daemon.address}` }, width: 360 });
  await app.key('chain_row_monero').tap();
  await app.key('wallets_create').tap();
  await app.choosePin(pin);
  // It comes when the wallet was quick enough to call the blocks news.
  await app.page.addLocatorHandler(app.key('incoming_payment_done'), (done) => done.tap());
  await readPhrase(app, pin); // Else the app asks for it when the money is there.
  await daemon.mine(80, await app.addressOf('Monero'));
  await app
    .key('home_assets')
    .filter({ hasText: /[1-9][\d,.]* XMR/ })
    .waitFor({ timeout: newsMs });

  await app.key('home_send').tap();
  await app.key('send_recipient_row').tap();
  await app.key('send_destination').fill(sampleAddresses.monero);
  await app.key('send_destination').press('Enter');
  await app.key('keypad_2').tap();
  const untilReview = app.page.evaluate(timeLastTapTo, '[data-key="send_review_amount"]');
  await app.key('send_review').tap();
  expect(await untilReview).toBeLessThan(3_000);
  await app
    .key('send_review_fee')
    .filter({ hasText: /0\.\d+ XMR/ })
    .waitFor();
  expect(await app.overflow()).toEqual([]);

  await app.key('send_confirm').tap();
  const status = app.key('send_success_status');
  await status.filter({ hasText: 'Pending' }).waitFor();
  await daemon.mine(4, sampleAddresses.monero);
  await status.filter({ hasText: '4/10 confirmations' }).waitFor({ timeout: newsMs });
  await daemon.mine(6, sampleAddresses.monero);
  await status.filter({ hasText: 'Fully confirmed' }).waitFor({ timeout: newsMs });
});

/*
 * Drives the whole app while web pages in its browser ask the Zano wallet for things, and checks
 * both ends: the sheets that the person sees and the answers that the page writes down. Each test
 * starts its own funded app, and all share one served site. A page's first request brings up the
 * access sheet, and requests that sign or spend then bring up a spend sheet each. The calls to
 * `overflow` check the layout and also wait for a sheet or page to leave before the next tap.
 */
import { expect, test } from 'vitest';
import { VerifiedAssets } from '#/core/assets/verified_assets';
import { ZanoTrader } from '../practice/zano/zano_trader';
import type { App } from './driver/app';
import { backToHome } from './driver/back_to_home';
import { lock } from './driver/duress';
import { serveSite } from './driver/serve_site';
import { startFundedZano } from './driver/start_funded_zano';
import { visit } from './driver/visit';
import { zanoLedgerOf } from './driver/zano_ledger';

const site = serveSite('zano');

/** A wallet with 5 ZANO. */
async function startInBrowser(): Promise<{ app: App; address: string }> {
  const funded = await startFundedZano();
  await funded.app.key('floating_tab_2').tap();
  return funded;
}

test('a web app connects, is paid, swaps and burns, and has to ask again once it is disconnected', async () => {
  const { app, address } = await startInBrowser();
  await visit(app, site.page('/zano'));
  // Connecting takes two approvals, one for access and one for the signature; the page names the
  // account only after both.
  await app.webPage.tap('connect');
  await app.text('See your wallet address and alias').waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.key('companion_access_approve').tap();
  await app.text('is asking you to sign a message').waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.key('companion_spend_approve').tap();
  await app.webPage.says('account').toBe(`Connected as ${address}`);

  await app.key('browser_leave').tap();
  await app.overflow(); // Waits until that page is out of sight.
  await visit(app, site.page(`/requests#to=${address}`));
  await app.webPage.tap('TRANSFER');
  await app.shows('companion_comment', 'For practice');
  await app.text('0.5 ZANO').waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.key('companion_spend_approve').tap();
  await app.webPage.says('TRANSFER_answer').toContain('"tx_hash"');
  await app.overflow(); // Its sheet may still be on the way out.

  await app.configureEngine('zano', { blockTime: 50 }); // So that what is left can be spent soon.
  const trader = new ZanoTrader(zanoLedgerOf(app), new Uint8Array(32).fill(7));
  const { tdUsd, zano } = VerifiedAssets;
  // Amounts here are decimal strings in whole coins, seen from the wallet: it gives 1 ZANO and
  // gets 25 tdUSD.
  const swap = {
    destinationAssetID: tdUsd.id,
    destinationAssetAmount: '25',
    currentAssetID: zano.id,
    currentAssetAmount: '1',
    destinationAddress: trader.address,
  };
  // Stringified twice: the inner call makes the JSON that the field holds, the outer one turns
  // that into a string literal for the script.
  await app.webPage.inside(
    `document.getElementById('IONIC_SWAP_params').value = ${JSON.stringify(JSON.stringify(swap))}`,
  );
  const answer = async () => `${await app.webPage.inside('IONIC_SWAP_answer.textContent')}`;
  // Until then it has no coins that it could offer.
  while (!(await answer()).includes('hex_raw_proposal')) {
    // Each attempt needs its own approval. Waiting for "Waiting" to go makes the loop judge this
    // attempt's answer and not a half-finished one.
    await app.webPage.tap('IONIC_SWAP');
    await app.shows('companion_spend', '25 tdUSD');
    await app.key('companion_spend_approve').tap();
    await app.overflow();
    await app.webPage.says('IONIC_SWAP_answer').not.toContain('Waiting');
  }
  const proposal = JSON.parse(await answer()).data.result.hex_raw_proposal;
  // The same swap from the trader's side, in smallest units: 1 ZANO is 10^12, and 25 tdUSD is
  // 250,000, so that asset has 4 decimals.
  await trader.accept(proposal, {
    takes: { assetId: zano.id, amount: 10n ** 12n },
    gives: { assetId: tdUsd.id, amount: 250_000n },
  });

  await app.webPage.tap('BURN_ASSET');
  await app.text('This permanently destroys the amount below.').waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.key('companion_spend_approve').tap();
  await app.webPage.says('BURN_ASSET_answer').toContain('"tx_id"');
  await app.webPage.tap('GET_WHITELIST');
  await app.webPage.says('GET_WHITELIST_answer').toContain('Tindral Dollar');

  await app.key('browser_leave').tap();
  await app.key('floating_tab_0').tap();
  await app.shows('home_assets', '25 tdUSD');
  await app.key('home_header_settings').tap();
  await app.key('settings_connected_sites').tap();
  await app.text('localhost').waitFor();
  expect(await app.overflow()).toEqual([]);
  await app.page.getByRole('button', { name: 'Disconnect' }).tap();
  await app.text('No connected sites').waitFor();
  await backToHome(app);
  await app.key('floating_tab_2').tap();
  // The page is still open from before, yet its next request must bring up the access sheet again.
  await app.key('browser_resume_tabs').tap();
  await app.webPage.tap('GET_WALLET_DATA');
  await app.key('companion_access_deny').tap();
  await app.webPage.says('GET_WALLET_DATA_answer').toContain('User rejected the access request');
});

test('a hostile page floods, lies and leads away, and gets nothing that no sheet has named', async () => {
  const { app, address } = await startInBrowser();
  await visit(app, site.page(`/hostile?to=${address}`));
  // Not awaited here, because the button only appears after the tap on `flood`. It looks once per
  // frame, so it reads the style as soon as the button exists, before taps are let through.
  const asItOpens = app.page.evaluate(async () => {
    for (;;) {
      const button = document.querySelector('[data-key=companion_access_approve]');
      if (button) {
        return getComputedStyle(button).pointerEvents;
      }
      await new Promise(requestAnimationFrame);
    }
  });
  await app.webPage.tap('flood');
  // Who was made to tap fast hasn't read it.
  expect(await asItOpens).toBe('none');
  await app.key('companion_access_approve').tap();
  // One refusal has to settle the whole flood; no further sheet is answered before the page
  // reports its count.
  await app.key('companion_spend_deny').tap();
  await app.webPage.says('outcome').toBe('0 of 50 were paid.');

  await app.webPage.tap('lie');
  // U+202E reverses the text after it, so "yap uoy" would read "you pay". The sheet has to spell
  // the character out instead of obeying it.
  await app.shows('companion_message', 'Good day! [U+202E]yap uoy');
  await app.key('companion_spend_deny').tap();

  await app.webPage.tap('lead');
  await app.key('companion_spend_approve').waitFor();
  // Once the page has moved on to another path, the sheet of the earlier request must close
  // without an answer.
  await expect.poll(() => app.webPage.inside('location.pathname')).toBe('/shop');
  await app.key('companion_spend_approve').waitFor({ state: 'detached' });
  await app.webPage.tap('taps');
  // Exactly one: the tap reaches the page once the sheet is gone, and no other tap is counted.
  await app.webPage.says('taps').toBe('Tapped 1 times');
});

test('page and person read that a payment may have left, and asking again pays nothing twice', async () => {
  const { app, address } = await startInBrowser();
  await app.configureEngine('zano', { replies: { send_transaction: '' } });
  await visit(app, site.page(`/requests#to=${address}`));
  await app.webPage.tap('TRANSFER');
  await app.key('companion_access_approve').tap();
  // Each round approves the sheet that the tap before it opened, and ends by asking again. After
  // the second round a third sheet is therefore open, which locking the app must close.
  for (const [title, sentence] of [
    ['No clear answer yet', "it's unclear whether this transfer went through"],
    ['Nothing was sent', 'Your last payment to this address may still arrive'],
  ] as const) {
    await app.key('companion_spend_approve').tap();
    await app.shows('companion_notice', title);
    await app.shows('companion_notice', sentence);
    expect(await app.overflow()).toEqual([]);
    await app.key('companion_notice_ok').tap();
    await app.overflow();
    await app.webPage.says('TRANSFER_answer').toContain(sentence);
    await app.webPage.tap('TRANSFER');
  }
  await app.key('companion_spend_approve').waitFor();
  await lock(app);
  await app.key('companion_spend_approve').waitFor({ state: 'detached' });
});

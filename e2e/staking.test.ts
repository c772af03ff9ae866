/*
 * Stakes SOL, lets epochs pass and takes it back, once undisturbed and once with the node or the
 * host failing around each step. startStaking brings a funded wallet to its staking page and hands
 * out the chain, the node and the row of its stake. The tests end epochs by hand and compare the
 * screen with the chain. Both expect a single stake at a time.
 */
import { expect, test } from 'vitest';
import { stakeProgram } from '../practice/solana/stake_state';
import { startSolana } from '../practice/solana/start_solana';
import type { App } from './driver/app';
import { pullDown } from './driver/pull_down';
import { readyPin } from './driver/ready_folder';
import { startApp } from './driver/start_app';

const oneSol = 1_000_000_000n;

/** A wallet with 12 SOL, on its staking page. */
async function startStaking({ reducesMotion = false } = {}) {
  const { chain, node, settings } = await startSolana();
  const app = await startApp({ wallets: ['solana'], settings, width: 360, reducesMotion });
  await app.putAwayPayments();
  await app.enterPin(readyPin);
  const address = await app.addressOf('Solana');
  chain.pay(address, 12n * oneSol);
  await app.shows('home_assets', '12 SOL');
  await app.key('home_staking_card').filter({ hasText: 'Earn rewards on your SOL' }).tap();
  await app.text('No stakes yet').waitFor();
  const position = app.page.locator('[data-key^="stake_position_"]');
  return {
    app,
    chain,
    node,
    position,
    // Ends one epoch and refreshes until the stake tells of it. endEpoch stands outside the poll,
    // so that repeated looks don't end further epochs. There must be exactly one stake, since
    // innerText refuses a locator that matches several.
    async nextEpoch(shown: string) {
      chain.endEpoch();
      const look = async () => {
        await pullDown(app);
        return position.innerText();
      };
      // A read that had begun before tells of the last epoch.
      await expect.poll(look, { interval: 300, timeout: 10_000 }).toContain(shown);
    },
  };
}

/** The node may be known to be the cause by then. */
async function readOfLostNode(app: App): Promise<void> {
  // The message may be there more than once, or on a hidden page, so the first visible one counts.
  const message = app.text(/No connection\.|Can't sync with/);
  await message.filter({ visible: true }).first().waitFor();
}

async function pick(app: App, validator: string): Promise<void> {
  await app.page.locator('[data-key^="stake_validator_"]').filter({ hasText: validator }).tap();
}

test('SOL is staked, earns until its validator stops voting, and comes back with its reward', async () => {
  const { app, chain, nextEpoch, position } = await startStaking();
  await app.key('staking_stake_cta').tap();
  await pick(app, 'Orca');
  await app.key('stake_amount').fill('10');
  expect(await app.overflow()).toEqual([]);
  await app.page.keyboard.press('Enter');
  await app.shows('stake_review_amount', '10 SOL');
  await app.key('stake_confirm').tap();
  await app.key('stake_done').tap();
  await position.filter({ hasText: 'Orca' }).filter({ hasText: 'Starting' }).waitFor();
  await app.back();
  // The stake holds slightly more than the 10 SOL entered, and the wallet that much less: 10.0016
  // and 1.9983 make up the 12 SOL but for the last digit.
  await app.shows('home_staking_card', '10.0016 SOL staked');
  await app.shows('home_assets', '1.9983 SOL');
  await app.key('home_staking_card').tap();

  // The first epoch makes the stake active, and only the second one brings a reward.
  await nextEpoch('Active');
  await nextEpoch('Last reward +0.003 SOL');
  // Set before the epoch ends, so that the refresh within nextEpoch can already find it.
  chain.validator('Orca').status = 'late';
  await nextEpoch('This validator has stopped voting');
  expect(await app.overflow()).toEqual([]);
  await position.tap();
  await app.key('stake_action_confirm').tap();
  await app.text('Unstake sent').waitFor();
  await position.filter({ hasText: 'Unstaking' }).waitFor();
  await nextEpoch('Withdraw'); // An unstaking one says "Ready to withdraw in ...".
  await position.tap();
  await app.shows('stake_action_body', '10.0047 SOL goes back to your wallet.');
  await app.key('stake_action_confirm').tap();
  await app.text('No stakes yet').waitFor();
  await app.key('stake_action_confirm').waitFor({ state: 'detached' }); // The chain can be faster than its sheet.

  await app.back();
  // The 1.9983 SOL that had stayed and the 10.0047 withdrawn make 12.003, which is the 12 paid in
  // and the reward of 0.003.
  await app.shows('home_assets', '12.003 SOL');
  await app.shows('home_staking_card', 'Earn rewards');
  await app.key('home_view_all').tap();
  const rows = app.page.locator('[data-route="history"] [data-key^="tx_row_"]');
  // Compares just the first line of each row, with the newest on top. It is polled because the
  // last entry may take a moment to appear.
  await expect
    .poll(async () => (await rows.allInnerTexts()).map((text) => text.split('\n')[0]))
    .toEqual(['Withdrew stake', 'Unstaked', 'Staked', 'Received']);
});

test('each step is made once, though the node dies before it and the host after it', async () => {
  const { app, chain, nextEpoch, node, position } = await startStaking({ reducesMotion: true });
  // Counts what the node was asked to send, including what it then dropped.
  const sent = () => node.requests.filter((method) => method === 'sendTransaction').length;
  // Reads the stake accounts from the chain itself, so that a stake made twice can't hide behind
  // the screen.
  const stakes = () => chain.accountsAt(stakeProgram, chain.slot);
  // Its node has lost the transaction, so the app has to send it once more.
  const confirmAndKill = async (button: string) => {
    // Earlier steps have sent transactions too, so only a rise above this count shows that the tap
    // did.
    const before = sent();
    node.dropsTransactions = true;
    await app.key(button).tap();
    await expect.poll(sent).toBeGreaterThan(before);
    await app.kill();
    node.dropsTransactions = false;
    // Taken while the host is dead and can send nothing. Whatever comes on top of it was sent by
    // the restarted app, without another tap on the button.
    const lost = sent();
    await app.start();
    await app.enterPin(readyPin);
    await app.text('whether it went through').waitFor();
    await expect.poll(sent, { timeout: 15_000 }).toBeGreaterThan(lost);
  };
  // Serves for unstaking as well as for withdrawing, as both begin with a tap on the stake. The
  // first tap meets a dead node and must only show an error; the second one opens the sheet whose
  // button is then confirmed.
  const changeStake = async () => {
    await node.stop();
    await position.tap();
    await readOfLostNode(app);
    await node.start();
    await position.tap();
    await confirmAndKill('stake_action_confirm');
  };

  // The node dies before the list of validators, before the amount and before the confirmation.
  // Each time the page has to show the error and let the same step be repeated once the node is
  // back.
  await node.stop();
  await app.key('staking_stake_cta').tap();
  await app.text("Couldn't load validators.").waitFor();
  await node.start();
  await app.text('Retry').tap();
  await pick(app, 'Polkachu');
  await node.stop();
  await app.key('stake_max').tap();
  await readOfLostNode(app);
  await node.start();
  await app.key('stake_max').tap();
  await app.key('stake_review_amount').waitFor();
  await node.stop();
  await app.key('stake_confirm').tap();
  await readOfLostNode(app);
  await node.start();
  await confirmAndKill('stake_confirm');
  await app.shows('home_staking_card', 'SOL staked');
  // The transaction was sent at least twice, yet the chain may hold one stake only.
  await expect.poll(() => stakes().length).toBe(1);
  await app.key('home_staking_card').tap();
  await position.filter({ hasText: 'Starting' }).waitFor();
  await nextEpoch('Active');
  // The screen and the chain have to agree on one stake.
  expect([await position.count(), stakes().length]).toEqual([1, 1]);

  await changeStake();
  await app.key('home_staking_card').tap();
  await position.filter({ hasText: 'Unstaking' }).waitFor();
  await nextEpoch('Withdraw');
  await changeStake();
  // All of the stake is back: what exceeds the 12 SOL paid in is reward.
  await app.shows('home_assets', '12.0037 SOL');
  await app.shows('home_staking_card', 'Earn rewards');
  expect(stakes()).toEqual([]);
});

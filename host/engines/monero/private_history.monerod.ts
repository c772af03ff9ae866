import './testing/todays_rules';
import { expect, onTestFinished, test } from 'vitest';
import { buildForTests } from '../../children/build_for_tests';
import type { DaemonPost } from './daemon_post';
import { OtherWallet } from './testing/other_wallet';
import { PrivateMonerod } from './testing/private_monerod';
import { addressCount, expectSameAsSlowScan, pick, random, randomAddresses } from './testing/random_history';
import { seed, startScan } from './testing/restored_wallet';

const xmr = 10n ** 12n;
/** Known beforehand, so that blocks are mined for it while its wallet starts. */
const payersSeed =
  'hookup affair weird lush ladder gulp anxiety hoax sword artistic gags vinegar general magically roomy extra tucks oval reinvest ceiling satin gecko nudged orders roomy';
const payersAddress =
  '45xM8ZDe8m2Wzc3GGWhr2RNdu2LUAHTJ9hfpyBc61y7qPap6MymiV3BKAQDNH91texYqPvxkQVi7d7broX236iBPJSZ8MzN';
/**
 * A payment hides its coin among up to 75 others. When the chain has hardly more of them, Monero's wallets look for the last
 * ones for ever.
 */
const firstBlocks = 100;

test("a quick scan finds what a slow one does among blocks of the Monero project's own wallets", async () => {
  process.argv[1] = `${await buildForTests()}/main.js`;
  const rounds = 6;
  const daemon = await PrivateMonerod.start();
  onTestFinished(() => daemon.stop());
  const startWallet = async (phrase: string) => {
    const wallet = await OtherWallet.start(daemon, phrase);
    onTestFinished(() => wallet.stop());
    return wallet;
  };
  const [own, payer] = await Promise.all([
    startWallet(seed),
    startWallet(payersSeed),
    daemon.mine(firstBlocks, payersAddress),
  ]);
  const addresses = await addressesOf(own);

  const nextAddress = randomAddresses();
  const pay = async () => {
    const destinations = Array.from({ length: 1 + random(12) }, () => ({
      address: addresses[nextAddress()] ?? '',
      amount: (xmr * BigInt(1 + random(300))) / 1_000n,
    }));
    await payer.pay(destinations);
  };
  for (let round = 0; round < rounds; round += 1) {
    await pay();
    await pay();
    // Some blocks stand alone, others in a row.
    await daemon.mine(random(2) ? 1 : 7, random(4) ? payersAddress : (addresses[0] ?? ''));
    if (round % 3 === 2) {
      await daemon.mine(10, payersAddress);
      await own.refresh();
      const isSweep = round === 2;
      await (isSweep
        ? own.call('sweep_all', { address: pick(addresses), account_index: 0, subaddr_indices_all: true })
        : own.pay([{ address: payersAddress, amount: xmr / 100n }]));
    }
  }
  await daemon.mine(16, payersAddress);

  const post: DaemonPost = async (path, body) => {
    const answer = await fetch(`http://${daemon.address}${path}`, {
      method: 'POST',
      body: Buffer.from(body),
    });
    return { status: answer.status, body: new Uint8Array(await answer.arrayBuffer()) };
  };
  const scan = await startScan({ post });
  await expect.poll(() => scan.known.height, { interval: 1 }).toBeGreaterThan(firstBlocks);
  await daemon.undo(20);
  await daemon.mine(22, payersAddress);
  await expectSameAsSlowScan(scan, { post }, await daemon.height());
});

/** Of account 0. */
async function addressesOf(wallet: OtherWallet): Promise<readonly string[]> {
  for (let made = 1; made < addressCount; made += 60) {
    await wallet.call('create_address', { account_index: 0, count: 60 });
  }
  const { addresses } = await wallet.call<{ addresses: { address: string }[] }>('get_address', {
    account_index: 0,
  });
  return addresses.map(({ address }) => address);
}

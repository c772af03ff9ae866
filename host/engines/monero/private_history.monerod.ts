import './testing/todays_rules';
import { expect, onTestFinished, test } from 'vitest';
import { buildForTests } from '../../children/build_for_tests';
import type { DaemonPost } from './daemon_post';
import { OtherWallet } from './testing/other_wallet';
import { PrivateMonerod } from './testing/private_monerod';
import { addressCount, expectSameAsSlowScan, pick, random, randomAddresses } from './testing/random_history';
import { seed, startScan } from './testing/restored_wallet';

const xmr = 10n ** 12n;

test("a quick scan finds what a slow one does among blocks of the Monero project's own wallets", async () => {
  process.argv[1] = `${await buildForTests()}/main.js`;
  const rounds = 8;
  const length = 200;
  const daemon = await PrivateMonerod.start();
  onTestFinished(() => daemon.stop());
  const startWallet = async (phrase: string | null) => {
    const wallet = await OtherWallet.start(daemon, phrase);
    onTestFinished(() => wallet.stop());
    return wallet;
  };
  const [own, first, second] = await Promise.all([startWallet(seed), startWallet(null), startWallet(null)]);
  const payers = [first, second];
  const addresses = await addressesOf(own);
  const others = await Promise.all(payers.map((payer) => payer.address(0)));
  for (const address of others) {
    await daemon.mine(12, address);
  }
  await daemon.mine(60, pick(others));

  const nextAddress = randomAddresses();
  const pay = async (payer: OtherWallet) => {
    const destinations = Array.from({ length: 1 + random(12) }, () => ({
      address: addresses[nextAddress()] ?? '',
      amount: (xmr * BigInt(1 + random(300))) / 1_000n,
    }));
    await payer.pay(destinations);
  };
  for (let round = 0; round < rounds; round += 1) {
    await Promise.all(payers.map(pay));
    // Some blocks stand alone, others in a row.
    await daemon.mine(random(2) ? 1 : 11, random(4) ? pick(others) : (addresses[0] ?? ''));
    if (round % 4 === 3) {
      await daemon.mine(10, pick(others));
      await own.refresh();
      const isSweep = round % 8 === 3;
      await (isSweep
        ? own.call('sweep_all', { address: pick(addresses), account_index: 0, subaddr_indices_all: true })
        : own.pay([{ address: pick(others), amount: xmr / 100n }]));
    }
  }
  await daemon.mine(Math.max(1, length - (await daemon.height())), pick(others));

  const post: DaemonPost = async (path, body) => {
    const answer = await fetch(`http://${daemon.address}${path}`, {
      method: 'POST',
      body: Buffer.from(body),
    });
    return { status: answer.status, body: new Uint8Array(await answer.arrayBuffer()) };
  };
  const scan = await startScan({ post });
  await expect.poll(() => scan.known.height, { interval: 1 }).toBeGreaterThan(length / 3);
  await daemon.undo(25);
  await daemon.mine(28, pick(others));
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

import type { MoneroOutputWallet } from 'monero-ts';
import { expect, test } from 'vitest';
import { buildForTests } from '../../children/build_for_tests';
import { type BlockOrder, MadeChain } from './testing/made_chain';
import { type MadeTransaction, payTo, strangeOutput, transactionKey } from './testing/made_transaction';
import { addressCount, expectSameAsSlowScan, random, randomAddresses } from './testing/random_history';
import { payee, scanSlowly, startScan } from './testing/restored_wallet';

test('a quick scan finds what a slow one does among 1,000 blocks', async () => {
  process.argv[1] = `${await buildForTests()}/main.js`;
  const length = 1_000;
  const wallet = await payee(addressCount);
  const nextAddress = randomAddresses();
  const payments = Array.from({ length: 200 }, (_, index) => {
    const kind = { isTagged: random(2) > 0, hasKeyEach: random(4) === 0 };
    const transaction = payTo(wallet, { amount: 1_000 + index, address: nextAddress(), ...kind });
    return { height: 1 + Math.floor((index * length) / 200), transaction };
  });
  const rewards = Array.from({ length: 40 }, () => ({ height: random(length), address: random(100) }));
  const orders = Array.from({ length: length + 1 }, (_, height): Required<BlockOrder> => {
    const own = rewards.filter((reward) => reward.height === height);
    return {
      transactions: payments.filter((payment) => payment.height === height).map((each) => each.transaction),
      reward: [
        strangeOutput(height),
        ...own.map(({ address }, index) => wallet.output(transactionKey(0), 1 + index, height, address)),
      ],
    };
  });
  const grow = (chain: MadeChain, spending: ReadonlyMap<number, readonly MadeTransaction[]>) => {
    for (const { transactions, reward } of orders.slice(chain.height)) {
      chain.grow(1, { transactions: [...transactions, ...(spending.get(chain.height) ?? [])], reward });
    }
  };
  const first = new MadeChain();
  grow(first, new Map());
  const coins = await (await scanSlowly(first, addressCount)).getOutputs();
  const spending = randomSpending(coins, (amount, spends) => payTo(wallet, { amount, spends }));

  const chain = new MadeChain();
  chain.perAnswer = 150;
  grow(chain, spending);
  const scan = await startScan(chain);
  await expect.poll(() => scan.known.height, { interval: 1 }).toBeGreaterThan(length / 3);
  chain.undo(80);
  grow(chain, new Map());
  await expectSameAsSlowScan(scan, chain, chain.height);
});

/** Some coins are spent alone, others together, and always for a coin of the wallet or for nothing of it. */
function randomSpending(
  coins: readonly MoneroOutputWallet[],
  pay: (amount: number, spends: readonly MoneroOutputWallet[]) => MadeTransaction,
): ReadonlyMap<number, readonly MadeTransaction[]> {
  const spending = new Map<number, MadeTransaction[]>();
  for (let start = 0; start < coins.length; ) {
    const spends = coins.slice(start, start + 1 + random(random(8) ? 2 : 20));
    start += spends.length;
    const height = Math.max(...spends.map((coin) => coin.getTx().getHeight())) + 1 + random(100);
    if (random(3) > 0) {
      spending.set(height, [...(spending.get(height) ?? []), pay(10_000 + start, spends)]);
    }
  }
  return spending;
}

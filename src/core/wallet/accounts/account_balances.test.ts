import { expect, test } from 'vitest';
import { FakeClock } from '#/platform/clock/fake_clock';
import type { Asset } from '../../assets/asset';
import { AssetBalance } from '../../assets/asset_balance';
import { VerifiedAssets } from '../../assets/verified_assets';
import { AccountBalances, type BalanceMap } from './account_balances';

const tokens = ['a', 'b', 'c', 'd', 'e'].map((id) => VerifiedAssets.usdtOnEthereum.copyWith({ id }));

/** At a node that answers two questions at once, each with what there is of every token. */
class Balances extends AccountBalances<string> {
  total = 1n;
  answer = async () => this.total;
  /** The answers come after it. */
  delay = Promise.resolve();

  protected async read(_node: string, _address: string, read: readonly Asset[]): Promise<BalanceMap> {
    let answers = 2;
    const { delay } = this;
    const amounts = await this.amountsOf(read, async () => {
      answers -= 1;
      if (answers < 0) {
        throw new Error('too many requests');
      }
      return this.answer();
    });
    await delay;
    return new Map(
      [...amounts].map(([asset, total]) => [asset.id, new AssetBalance({ asset, total, unlocked: total })]),
    );
  }
}

const balancesOf = (tokens: readonly Asset[]) =>
  new Balances({ clock: new FakeClock(0), tokenCatalog: () => tokens, isCurrent: () => true });

test('a node that answers only so many questions at once tells all balances in the end, and goes on doing so', async () => {
  const balances = balancesOf(tokens);
  const read = async () =>
    [...(await balances.refresh('node', 'me'))].map(([id, { total }]) => `${id}${total}`);
  await expect(read()).rejects.toThrow('too many requests');
  await expect(read()).rejects.toThrow('too many requests');
  expect(await read()).toEqual(['a1', 'b1', 'c1', 'd1', 'e1']);
  balances.total = 2n;
  await read();
  await read();
  expect(await read()).toEqual(['a2', 'b2', 'c2', 'd2', 'e2']);
});

test('coins that have come stay when an answer from before them comes last', async () => {
  const balances = balancesOf(tokens.slice(0, 1));
  const late = Promise.withResolvers<void>();
  Object.assign(balances, { total: 0n, delay: late.promise });
  const before = balances.get('node', 'me');
  await Promise.resolve(); // Asked, and not answered.
  Object.assign(balances, { total: 1n, delay: Promise.resolve() });
  const after = await balances.refresh('node', 'me');
  late.resolve();
  expect(after.get('a')?.total).toBe(1n);
  expect([await before, balances.latest]).toEqual([after, after]);
});

test('nor do they go when the node can’t tell them the next time', async () => {
  const balances = balancesOf(tokens.slice(0, 1));
  const late = Promise.withResolvers<bigint>();
  balances.answer = () => late.promise;
  const before = balances.refresh('node', 'me');
  balances.answer = async () => 1n;
  await balances.refresh('node', 'me');
  late.resolve(0n);
  await before;
  balances.answer = async () => {
    throw new Error('too many requests');
  };
  expect((await balances.refresh('node', 'me')).get('a')?.total).toBe(1n);
});

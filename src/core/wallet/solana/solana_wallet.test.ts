import { expect, test, vi } from 'vitest';
import { activityOf, oneSol, sol, startSolanaWorld, totalOf, usdc } from './testing/solana_world';

test('two wallets pay each other SOL and tokens, and see it without being asked', async () => {
  const world = await startSolanaWorld();
  const alice = await world.walletWith({ lamports: oneSol, dollars: 25_000_000n });
  const bob = await world.walletWith({}, '/support/wallet_2');
  expect([await totalOf(alice), await totalOf(alice, usdc)]).toEqual([oneSol, 25_000_000n]);
  const order = { destination: await bob.getAddress() };
  const payment = await alice.buildRatePricedTransfer({ ...order, asset: sol, amount: oneSol / 4n });
  await payment.commit();
  await vi.waitFor(async () => expect(await totalOf(bob)).toBe(oneSol / 4n), 5_000);
  const tokens = await alice.buildRatePricedTransfer({ ...order, asset: usdc, amount: 5_000_000n });
  expect(tokens.sendTerms.accountSetup).toBeGreaterThan(0n);
  await tokens.commit();
  await vi.waitFor(async () => expect(await totalOf(bob, usdc)).toBe(5_000_000n), 5_000);
  console.log(await activityOf(alice), await activityOf(bob));
});

/*
 * Picks coins that cover a list of amounts and works out the change. Each asset is covered on its
 * own from its unlocked coins, and the parts are then joined; if one asset falls short, the whole
 * spending is refused.
 */
import { EngineRefusal } from '../engine_refusal';
import type { OwnedCoin } from './coins_of';
import type { Amount, Output } from './transaction';

export interface Spending {
  /** Ids of coins. */
  readonly inputs: readonly string[];
  readonly change: readonly Output[];
}

/** Takes all of `due`, then the largest coins. Coins that can't be spent yet count as missing. */
export function spendCoins(
  coins: readonly OwnedCoin[],
  amounts: readonly Amount[],
  due: ReadonlySet<string> = new Set(),
): Spending {
  const needed = new Map<string, bigint>();
  // Amounts of one asset are summed before coins are picked, or the same coin could be taken
  // twice, once for an output and once for the fee.
  for (const { assetId, amount } of amounts) {
    needed.set(assetId, (needed.get(assetId) ?? 0n) + amount);
  }
  const spendings = [...needed].map(([assetId, amount]) =>
    spendAsset(
      coins.filter((coin) => coin.assetId === assetId && coin.isUnlocked),
      amount,
      due,
    ),
  );
  return {
    inputs: spendings.flatMap(({ inputs }) => inputs),
    change: spendings.flatMap(({ change }) => change),
  };
}

function spendAsset(coins: readonly OwnedCoin[], amount: bigint, due: ReadonlySet<string>): Spending {
  const isDue = ({ id }: OwnedCoin) => Number(due.has(id));
  const inputs: OwnedCoin[] = [];
  let missing = amount;
  for (const coin of coins.toSorted((a, b) => isDue(b) - isDue(a) || (a.amount < b.amount ? 1 : -1))) {
    // Due coins sort first and are taken even when the amount is covered. With 7 due, 5 and 3 free
    // and 10 needed, it takes 7 and 5, stops before 3 and leaves 2 as change.
    if (missing <= 0n && !due.has(coin.id)) {
      break;
    }
    inputs.push(coin);
    missing -= coin.amount;
  }
  if (missing > 0n) {
    throw new EngineRefusal('not enough money that is unlocked');
  }
  const [coin] = inputs;
  return {
    inputs: inputs.map(({ id }) => id),
    change: coin && missing < 0n ? [{ owner: coin.owner, assetId: coin.assetId, amount: -missing }] : [],
  };
}

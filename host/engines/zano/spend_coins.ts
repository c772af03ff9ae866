import { EngineRefusal } from '../engine_refusal';
import type { OwnedCoin } from './coins_of';
import type { Amount, Output } from './transaction';

export interface Spending {
  /** Ids of coins. */
  readonly inputs: readonly string[];
  readonly change: readonly Output[];
}

/** Takes the largest coins first. Coins that can't be spent yet count as missing. */
export function spendCoins(coins: readonly OwnedCoin[], amounts: readonly Amount[]): Spending {
  const needed = new Map<string, bigint>();
  for (const { assetId, amount } of amounts) {
    needed.set(assetId, (needed.get(assetId) ?? 0n) + amount);
  }
  const spendings = [...needed].map(([assetId, amount]) =>
    spendAsset(
      coins.filter((coin) => coin.assetId === assetId && coin.isUnlocked),
      amount,
    ),
  );
  return {
    inputs: spendings.flatMap(({ inputs }) => inputs),
    change: spendings.flatMap(({ change }) => change),
  };
}

function spendAsset(coins: readonly OwnedCoin[], amount: bigint): Spending {
  const inputs: string[] = [];
  let missing = amount;
  for (const coin of coins.toSorted((a, b) => (a.amount < b.amount ? 1 : -1))) {
    if (missing <= 0n) {
      break;
    }
    inputs.push(coin.id);
    missing -= coin.amount;
    if (missing < 0n) {
      return { inputs, change: [{ owner: coin.owner, assetId: coin.assetId, amount: -missing }] };
    }
  }
  if (missing > 0n) {
    throw new EngineRefusal('not enough money that is unlocked');
  }
  return { inputs, change: [] };
}

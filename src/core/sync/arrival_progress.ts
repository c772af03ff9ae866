/*
 * Tells how far an incoming payment is and how long it still takes. Phase and times all derive
 * from the blocks that are missing to two goals, spendable and final, so they can't contradict
 * each other.
 */
import { Value } from '#/toolkit/value';
import type { CoinType } from '../coins/coin_type';
import { type Settlement, settlementOf } from './settlement_of';

export type ArrivalPhase = 'confirming' | 'spendable' | 'settled';

/** How far an incoming payment is. `confirmations` are those that the wallet reports; durations are milliseconds. */
export class ArrivalProgress extends Value<Settlement & { confirmations: number }> {
  static of(confirmations: number, coin: CoinType): ArrivalProgress {
    return new ArrivalProgress({ confirmations, ...settlementOf(coin) });
  }

  get phase(): ArrivalPhase {
    if (this.blocksToFinal === 0) {
      return 'settled';
    }
    return this.blocksToSpendable > 0 ? 'confirming' : 'spendable';
  }

  get blocksToSpendable(): number {
    return missingBlocks(this, this.spendableAt);
  }

  get blocksToFinal(): number {
    return missingBlocks(this, this.finalAt);
  }

  get untilSpendable(): number {
    // Counts whole blocks; time that has passed since the last one isn't taken off.
    return this.blocksToSpendable * this.secondsPerBlock * 1000;
  }

  get untilFinal(): number {
    return this.blocksToFinal * this.secondsPerBlock * 1000;
  }
}

function missingBlocks({ confirmations }: ArrivalProgress, goal: number): number {
  // With a goal of 10, -1 confirmations leave 10 blocks and not 11, and 12 leave 0.
  return Math.max(goal - Math.max(confirmations, 0), 0);
}

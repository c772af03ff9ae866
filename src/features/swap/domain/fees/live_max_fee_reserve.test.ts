/*
 * Runs `liveMaxFeeReserve` through the rows of a JSON table, each with a scripted wallet in place
 * of a real one. The wallet records every order and counts the drafts that are still open, so a
 * row checks the reserve, the cleanup and how the drafts were requested.
 */
import { expect, test } from 'vitest';
import { CoinType } from '#/core/coins/coin_type';
import { FeeRateEstimates } from '#/core/wallet/fee_rate_estimates';
import type { PendingTransaction } from '#/core/wallet/pending_transaction';
import type { RatePricedOrder } from '#/core/wallet/wallet_capabilities';
import vectors from '../../testing/swap_amounts.json';
import { liveMaxFeeReserve } from './live_max_fee_reserve';

interface Draft {
  readonly fee?: number;
  readonly amount?: string;
  readonly gasLimit?: number;
}

class ScriptedWallet {
  readonly orders: RatePricedOrder[] = [];
  /**
   * Goes up with each draft and down when it is discarded; anything but 0 at the end is a draft
   * left open.
   */
  heldBack = 0;

  constructor(
    readonly rate: number,
    readonly draft: Draft | undefined,
  ) {}

  async estimateFeeRates() {
    // Only the normal rate carries the row's value, so a reserve based on another rate would show.
    return new FeeRateEstimates({ slow: 0, normal: this.rate, fast: 0 });
  }

  async buildRatePricedTransfer(order: RatePricedOrder): Promise<PendingTransaction> {
    this.orders.push(order);
    // A row with a rate but no draft plays a wallet that fails to build, and still expects a
    // reserve.
    if (!this.draft) {
      throw new Error('no draft');
    }
    const { amount = 0, fee = 0, gasLimit } = this.draft;
    this.heldBack += 1;
    return {
      amount: BigInt(amount),
      fee: BigInt(fee),
      ...(gasLimit !== undefined && { gasLimit: BigInt(gasLimit) }),
      discard: async () => {
        this.heldBack -= 1;
      },
    } as PendingTransaction;
  }
}

test.each(vectors.reserves)('$coin at $rate keeps $reserve', async (row) => {
  const { balance, bridgeDeposit = false, coin: name, draft, rate, reserve } = row;
  const coin = CoinType.byName(name) ?? expect.fail(name);
  // With neither a rate nor a draft, the wallet counts as one that can't price by rate, and null
  // is passed.
  const hasOps = rate !== undefined || draft !== undefined;
  const wallet = new ScriptedWallet(rate ?? 0, draft);
  const kept = await liveMaxFeeReserve({
    coin,
    balance: balance === undefined ? null : BigInt(balance),
    ownAddress: ' own ',
    ratePriced: hasOps ? wallet : null,
    bridgeDeposit,
  });
  expect([kept, wallet.heldBack]).toEqual([BigInt(reserve), 0]);
  for (const { destination, sweep } of wallet.orders) {
    // The spaces in ' own ' must be gone by now. Ethereum and Tron drafts must pay some other
    // address, and every draft must be a sweep.
    const isOwn = coin !== CoinType.ethereum && coin !== CoinType.tron;
    expect([destination === 'own', sweep]).toEqual([isOwn, true]);
  }
});

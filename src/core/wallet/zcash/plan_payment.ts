import type { ZcashPayment, ZcashPlan } from '#/platform/engines/zcash_calls';
import { InsufficientFundsException } from '../../error/transaction_errors';
import type { ZcashSession } from './zcash_session';

/** Sets of pools. */
export const poolMasks = { transparent: 1, sapling: 2, shielded: 14, all: 15 } as const;

/**
 * Plans a payment from the pools that it names, and from others only when those can't pay: first without Sapling while
 * its files are missing, at last with the transparent funds too. What is spent in the end, the plan tells.
 */
export async function planPayment(
  session: ZcashSession,
  payment: ZcashPayment,
  hasSaplingParams: boolean,
): Promise<ZcashPlan> {
  let balance: readonly bigint[] | null = null;
  let shortage: InsufficientFundsException | null = null;
  let tried = 0;
  for (const sourcePools of masksToTry(payment, hasSaplingParams)) {
    if (shortage) {
      balance ??= await session.balance();
      if (poolBalance(balance, sourcePools & ~tried) <= 0n) {
        continue;
      }
    }
    tried = sourcePools;
    try {
      return await session.prepare({ ...payment, sourcePools });
    } catch (error) {
      if (!(error instanceof InsufficientFundsException)) {
        throw error;
      }
      shortage = error;
    }
  }
  throw shortage ?? new TypeError('a payment from no pool');
}

function masksToTry(
  { isFeeFromAmount, sourcePools: mask }: ZcashPayment,
  hasSaplingParams: boolean,
): number[] {
  const { sapling, transparent } = poolMasks;
  const withoutSapling = mask & ~sapling;
  return [
    ...((mask & sapling) !== 0 && !hasSaplingParams && withoutSapling !== 0 ? [withoutSapling] : []),
    mask,
    // "All" is what the pools that were named have.
    ...((mask & transparent) === 0 && !isFeeFromAmount ? [mask | transparent] : []),
  ];
}

export const poolBalance = (balance: readonly bigint[], mask: number): bigint =>
  balance.reduce((sum, amount, pool) => ((mask & (1 << pool)) === 0 ? sum : sum + amount), 0n);

/*
 * Builds a pending transaction out of plain values, whose actions resolve at once and send
 * nothing.
 */
import type { PendingTransaction } from '#/core/wallet/pending_transaction';
import { SendTerms } from '#/core/wallet/send_terms';

/** A built stake transaction that is only looked at. */
export function samplePending(amount: bigint, accountSetup: bigint | null = null): PendingTransaction {
  // The id comes from the amount alone, so two samples of the same amount share it.
  return {
    id: `sample-${amount}`,
    amount,
    fee: 5_000n,
    sourcePools: [],
    feeCeiling: null,
    sendTerms: new SendTerms({ accountSetup, memo: null, recipientGets: null }),
    prerequisite: null,
    fulfilPrerequisite: async () => {},
    commit: async () => 'sent',
    discard: async () => {},
  };
}

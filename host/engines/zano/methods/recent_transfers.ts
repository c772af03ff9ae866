/*
 * Gives the wallet's history page by page, in an older and a newer form. The newer one takes the
 * page of the older and only moves the subtransfers of each transfer under its payment id, so
 * order, offsets and totals agree in both.
 */
import type { JsonObject } from '#/core/utils/json_object';
import { describeTransfer } from '../describe_transfer';
import type { PracticeWallet } from '../practice_wallet';
import { amountIn } from '../read_params';

/** The older form: what moved stands in the transfer itself. */
export async function recentTransfers(wallet: PracticeWallet, params: JsonObject) {
  const { transactions, chainHeight } = await wallet.look();
  const ordered = params.order === 'FROM_END_TO_BEGIN' ? transactions.toReversed() : transactions;
  const offset = Number(amountIn(params, 'offset'));
  // A slice past the end is just shorter: offset 5 and count 10 of 7 transactions give 2, with 6
  // as the last index.
  const page = ordered.slice(offset, offset + Number(amountIn(params, 'count')));
  return {
    transfers: page.map((transaction) => describeTransfer(transaction, wallet.keys.address, chainHeight)),
    total_transfers: transactions.length,
    last_item_index: offset + page.length - 1,
  };
}

/** What moved is grouped by payment id. */
export async function recentTransfersByPaymentId(wallet: PracticeWallet, params: JsonObject) {
  const { transfers, ...totals } = await recentTransfers(wallet, params);
  return {
    ...totals,
    transfers: transfers.map(({ subtransfers, ...transfer }) => ({
      ...transfer,
      subtransfers_by_pid: [{ payment_id: transfer.payment_id, subtransfers }],
    })),
  };
}

/*
 * Reads the list of swaps from a record, whichever of several field names the partner used.
 * Anything but a list counts as no swaps, and entries that aren't objects are dropped, so odd data
 * here doesn't cost the caller the account. Values that are missing become null, or an empty text
 * for id and status.
 */
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { firstMember } from '#/core/wallet/engine/engine_value';
import { DirectDepositSwap } from '../domain/direct_deposit_profile';
import { firstNumber, firstText } from './first_value';

/** Smaller times are in seconds, the others in milliseconds. */
const leastMilliseconds = 1_000_000_000_000;

export function extractSwaps(record: JsonObject): readonly DirectDepositSwap[] {
  const swaps = firstMember(record, 'swaps', 'recent_swaps', 'recentSwaps');
  return Array.isArray(swaps) ? swaps.filter(isJsonObject).map(normalizeSwap) : [];
}

function normalizeSwap(swap: JsonObject): DirectDepositSwap {
  // The order of the names matters where a swap has several of them: "id" wins over "order_id",
  // and "from_amount" over "amount".
  return new DirectDepositSwap({
    id: firstText(swap, 'id', 'swap_id', 'swapId', 'order_id', 'orderId', 'uuid', 'reference') ?? '',
    status: firstText(swap, 'status', 'state') ?? '',
    settlementTxHash: firstText(
      swap,
      'settlement_tx_hash',
      'settlementTxHash',
      'settlement_tx',
      'settlementTx',
      'payout_tx_hash',
      'payoutTxHash',
      'settlement_hash',
      'settlementHash',
      'zano_tx_hash',
      'tx_hash',
      'txHash',
    ),
    fromAsset: firstText(
      swap,
      'from',
      'from_asset',
      'fromAsset',
      'source_asset',
      'sourceAsset',
      'input_asset',
      'asset',
      'from_currency',
      'in_asset',
    ),
    fromAmount: firstNumber(
      swap,
      'from_amount',
      'fromAmount',
      'amount_in',
      'amountIn',
      'input_amount',
      'deposit_amount',
      'depositAmount',
      'amount',
      'in_amount',
    ),
    toAmount: firstNumber(
      swap,
      'to_amount',
      'toAmount',
      'amount_out',
      'amountOut',
      'output_amount',
      'tdusd_amount',
      'tdusdAmount',
      'settled_amount',
      'out_amount',
      'received_amount',
    ),
    createdAt: timeOf(firstMember(swap, 'created_at', 'createdAt', 'timestamp', 'created', 'time')),
    updatedAt: timeOf(
      firstMember(swap, 'updated_at', 'updatedAt', 'settled_at', 'settledAt', 'completed_at', 'completedAt'),
    ),
  });
}

function timeOf(value: unknown): number | null {
  // 1_700_000_000 is below the limit, so it becomes 1_700_000_000_000; a number that large already
  // stays as it is. A missing time is parsed as the word "null" or "undefined", which gives NaN.
  const time =
    typeof value === 'number'
      ? Math.round(value < leastMilliseconds ? value * 1_000 : value)
      : Date.parse(`${value}`);
  // Date also refuses finite numbers beyond its range, so those become null as well.
  return Number.isNaN(new Date(time).getTime()) ? null : time;
}

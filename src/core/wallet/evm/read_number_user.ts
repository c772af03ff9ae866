import { isJsonObject, type JsonObject } from '../../utils/json_object';
import type { StoredPayment } from '../payments/payment_file';
import { callIn } from './evm_account';
import type { EvmRpc } from './evm_rpc_client';
import { bigIntToHex, hexToBigInt } from './hex_quantity';
import type { EthTxRecord } from './history/eth_records';

/** Looks through what an account did since then, the newest first. Null: there is none. Throws when nobody can tell. */
export type FindInHistory = (
  since: number,
  isSought: (record: EthTxRecord) => boolean | Promise<boolean>,
) => Promise<EthTxRecord | null>;

interface NumberUser {
  readonly txId: string;
  readonly landedAt: number;
  readonly hasFailed: boolean;
  /** It pays the same payee the same, as one does that another device has made to raise the fee. */
  readonly isSame: boolean;
}

interface Parts {
  readonly rpc: EvmRpc;
  readonly address: string;
  readonly findInHistory: FindInHistory;
}

/**
 * The transaction by which the number of a payment was used up: itself or another one. Null: no block is known to have it.
 * Nodes lose receipts, or lag behind, so the history is asked, and its answer compared with the chain.
 */
export async function readNumberUser(
  { address, findInHistory, rpc }: Parts,
  payment: StoredPayment,
): Promise<NumberUser | null> {
  const { limit, raw, sentAt, txId } = payment;
  let other: JsonObject | null = null;
  const record = await findInHistory(sentAt, async ({ from, hash }) => {
    if (hash.toLowerCase() === txId || from.toLowerCase() !== address.toLowerCase()) {
      return hash.toLowerCase() === txId;
    }
    const transaction = await rpc.call('eth_getTransactionByHash', [hash]);
    other =
      isJsonObject(transaction) && hexToBigInt(transaction.nonce) === BigInt(limit) ? transaction : null;
    return other !== null;
  });
  const landedAt = record?.blockNumber ?? null;
  if (!record || landedAt === null) {
    return null;
  }
  const block = await rpc.call('eth_getBlockByNumber', [bigIntToHex(BigInt(landedAt)), false]);
  const txIds = isJsonObject(block) && Array.isArray(block.transactions) ? block.transactions : [];
  const hash = record.hash.toLowerCase();
  return txIds.includes(hash)
    ? { txId: hash, landedAt, hasFailed: record.failed, isSame: other !== null && paysSame(other, raw) }
    : null;
}

/** Who sends all there is sends less at a higher fee. */
function paysSame({ gas, gasPrice, input, maxFeePerGas, to, value }: JsonObject, raw: string): boolean {
  const ours = callIn(raw);
  const paid = hexToBigInt(value);
  const missing = paid > ours.value ? paid - ours.value : ours.value - paid;
  return (
    String(to).toLowerCase() === ours.to.toLowerCase() &&
    String(input).toLowerCase() === ours.data.toLowerCase() &&
    missing <= ours.value / 10n + hexToBigInt(gas) * hexToBigInt(maxFeePerGas ?? gasPrice)
  );
}

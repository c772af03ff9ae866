import { hexToBytes } from '@noble/hashes/utils.js';
import { isValidTronAddress, tronAddressOf } from '../../../address/codecs/tron_address';
import { jsonMember } from '../../../utils/json_member';
import { isJsonObject, type JsonObject } from '../../../utils/json_object';
import { parseJsonOrNull } from '../../../utils/parse_json_or_null';
import type { FeedPage } from '../../history/feed_buffer';
import { tronInteger } from '../tron_integer';
import type { TronTokenTransferRecord, TronTxRecord } from './tron_history_records';
import { TronHistoryUnavailableException } from './tron_history_unavailable_exception';

const longestQuote = 200;

export type TronPageParser<Record> = (body: string) => FeedPage<Record>;

export const parseTronTransactions: TronPageParser<TronTxRecord> = (body) => parsePage(body, transactionFrom);

export const parseTronTokenTransfers: TronPageParser<TronTokenTransferRecord> = (body) =>
  parsePage(body, tokenTransferFrom);

/** What a reader can't use is left out. */
function parsePage<Record>(text: string, read: (entry: JsonObject) => Record | null): FeedPage<Record> {
  const body = parseJsonOrNull(text);
  if (!isJsonObject(body) || body.success !== true || !Array.isArray(body.data)) {
    throw new TronHistoryUnavailableException(`unexpected response: ${text.slice(0, longestQuote)}`);
  }
  const fingerprint = jsonMember(body, 'meta', 'fingerprint');
  return {
    records: body.data.filter(isJsonObject).flatMap((entry) => read(entry) ?? []),
    fingerprint: typeof fingerprint === 'string' && fingerprint !== '' ? fingerprint : null,
  };
}

function transactionFrom(entry: JsonObject): TronTxRecord | null {
  const { txID: txId } = entry;
  const contract = firstOf(jsonMember(entry, 'raw_data', 'contract'));
  const value = jsonMember(contract, 'parameter', 'value');
  const owner = base58(jsonMember(value, 'owner_address'));
  if (typeof txId !== 'string' || !isJsonObject(value) || owner === null) {
    return null;
  }
  const type = String(jsonMember(contract, 'type'));
  const amount = { TransferContract: value.amount, TriggerSmartContract: value.call_value }[type];
  const outcome = firstOf(entry.ret);
  return {
    txId,
    type,
    owner,
    to: base58(value.to_address),
    amount: tronInteger(amount),
    fee: tronInteger(jsonMember(outcome, 'fee')),
    blockNumber: Number(tronInteger(entry.blockNumber)),
    timestampMs: Number(tronInteger(entry.block_timestamp)),
    isSuccess: (jsonMember(outcome, 'contractRet') ?? 'SUCCESS') === 'SUCCESS',
    internalIn: internalTrxTo(entry.internal_transactions),
  };
}

/** Only what was certainly carried out counts. */
function internalTrxTo(transactions: unknown): ReadonlyMap<string, bigint> {
  const sums = new Map<string, bigint>();
  for (const transaction of Array.isArray(transactions) ? transactions : []) {
    const receiver = base58(jsonMember(transaction, 'to_address'));
    const value = tronInteger(jsonMember(transaction, 'data', 'call_value', '_'));
    if (receiver !== null && value > 0n && jsonMember(transaction, 'data', 'rejected') === false) {
      sums.set(receiver, (sums.get(receiver) ?? 0n) + value);
    }
  }
  return sums;
}

function tokenTransferFrom(entry: JsonObject): TronTokenTransferRecord | null {
  const { from, to, token_info: token, transaction_id: txId, type, value } = entry;
  const contract = jsonMember(token, 'address');
  const isComplete =
    typeof txId === 'string' &&
    typeof from === 'string' &&
    typeof to === 'string' &&
    typeof type === 'string' &&
    typeof contract === 'string' &&
    isValidTronAddress(contract);
  if (!isComplete || !/^\d+$/.test(String(value))) {
    return null;
  }
  const symbol = jsonMember(token, 'symbol');
  const decimals = String(jsonMember(token, 'decimals'));
  return {
    txId,
    contract,
    type,
    from,
    to,
    value: tronInteger(value),
    timestampMs: Number(tronInteger(entry.block_timestamp)),
    symbol: typeof symbol === 'string' ? symbol : null,
    decimals: /^-?\d+$/.test(decimals) ? Number(decimals) : null,
  };
}

function firstOf(list: unknown): unknown {
  return Array.isArray(list) ? list[0] : undefined;
}

/** Indexers write addresses in hexadecimal, or as people know them. */
function base58(address: unknown): string | null {
  if (typeof address !== 'string') {
    return null;
  }
  if (/^41[0-9a-f]{40}$/i.test(address)) {
    return tronAddressOf(hexToBytes(address.slice(2)));
  }
  return isValidTronAddress(address) ? address : null;
}

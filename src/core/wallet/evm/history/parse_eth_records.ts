import { isJsonObject, type JsonObject } from '../../../utils/json_object';
import { writeJson } from '../../../utils/write_json';
import { EthHistoryUnavailableException } from './eth_history_unavailable_exception';
import type { EthRecordPage, EthTokenTxRecord, EthTxRecord } from './eth_records';

export const ethHistoryPageSize = 10;

/** Reads an indexer's answer. Throws an `EthHistoryUnavailableException` unless it is one. */
export type EthRecordParser<Record> = (answer: unknown) => EthRecordPage<Record>;

export const parseTxList = parserOf((item): EthTxRecord => {
  const failed = textOf(item.isError) === '1' || textOf(item.txreceipt_status) === '0';
  return { ...transactionOf(item), fee: feeOf(item), failed };
});

export const parseTokenTxList = parserOf((item): EthTokenTxRecord | null => {
  const contract = textOf(item.contractAddress ?? '').toLowerCase();
  if (contract === '') {
    return null;
  }
  return {
    ...transferOf(item),
    hash: textOf(item.hash),
    contract,
    symbol: textOf(item.tokenSymbol ?? '').trim() || null,
    decimals: integerOf(item.tokenDecimal),
    fee: feeOf(item),
  };
});

export const parseInternalTxList = parserOf((item): EthTxRecord | null => {
  const hash = textOf(item.hash ?? item.transactionHash ?? '');
  return hash === ''
    ? null
    : { ...transactionOf(item), hash, fee: null, failed: textOf(item.isError) === '1' };
});

/** `recordOf` gives null for what is no record. */
function parserOf<Record>(recordOf: (item: JsonObject) => Record | null): EthRecordParser<Record> {
  return (answer) => {
    const items = itemsOf(answer);
    const records = items
      .filter(isJsonObject)
      .map(recordOf)
      .filter((record) => record !== null);
    return { records, isFull: items.length >= ethHistoryPageSize };
  };
}

function itemsOf(answer: unknown): readonly unknown[] {
  if (!isJsonObject(answer)) {
    throw new EthHistoryUnavailableException(`unexpected response shape: ${writeJson(answer)}`);
  }
  const { result } = answer;
  const message = textOf(answer.message);
  if (textOf(answer.status) === '1') {
    if (!Array.isArray(result)) {
      throw new EthHistoryUnavailableException('the result is not a list');
    }
    return result;
  }
  if ((Array.isArray(result) && result.length === 0) || /no transactions/i.test(message)) {
    return [];
  }
  const reason = typeof result === 'string' ? result : '';
  throw new EthHistoryUnavailableException(`indexer answered: ${message} (${reason})`);
}

function transactionOf(item: JsonObject) {
  return {
    ...transferOf(item),
    hash: textOf(item.hash),
    input: textOf(item.input ?? ''),
  };
}

function transferOf(item: JsonObject) {
  return {
    from: textOf(item.from),
    to: textOf(item.to),
    value: bigIntOf(item.value) ?? 0n,
    timestamp: new Date((integerOf(item.timeStamp) ?? 0) * 1000),
    confirmations: integerOf(item.confirmations) ?? 0,
    blockNumber: integerOf(item.blockNumber),
  };
}

function feeOf(item: JsonObject): bigint | null {
  const gas = bigIntOf(item.gasUsed);
  const price = bigIntOf(item.gasPrice);
  return gas === null || price === null ? null : gas * price;
}

/** Some indexers write numbers as texts, others as numbers. */
function textOf(value: unknown): string {
  return typeof value === 'string' ? value : writeJson(value);
}

function bigIntOf(value: unknown): bigint | null {
  const text = textOf(value).trim();
  return /^-?\d+$/.test(text) ? BigInt(text) : null;
}

function integerOf(value: unknown): number | null {
  const integer = bigIntOf(value);
  return integer === null ? null : Number(integer);
}

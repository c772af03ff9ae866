import { FormatException } from '#/toolkit/format_exception';
import { hasDoubleHash } from '../../crypto/double_hash';
import { jsonList } from '../../utils/json_list';
import { isJsonObject, type JsonObject } from '../../utils/json_object';
import { JsonRecord } from '../../utils/json_record';
import { AppLogger } from '../../utils/logger';
import { recordedFates } from '../payments/payment_under_way';
import { type AddressScript, type KeyChain, keyChains } from './address_script';
import { UtxoState } from './utxo_state';

const version = 1;

/** The members in the order in which they are stored. */
export function utxoStateToJson(state: UtxoState): JsonObject {
  const { histories, pendingSends } = state;
  return {
    v: version,
    account: state.account,
    ...Object.fromEntries(keyChains.map((chain) => [chain, state.scripts[chain].map(scriptToJson)])),
    statuses: Object.fromEntries(state.statuses),
    histories: mapToJson(histories, (entries) => entries.map(({ txid, height }) => ({ tx: txid, height }))),
    transactions: Object.fromEntries(state.transactions),
    blockTimes: Object.fromEntries(state.blockTimes),
    firstSeen: Object.fromEntries(state.firstSeen),
    pending: mapToJson(
      pendingSends,
      ({ fate, isBeingRead, isRefused, isUnclear, missedAt, order, raw, sentAt, until }) => ({
        raw,
        sent: Math.trunc(sentAt / 1_000),
        ...(missedAt !== null && { missed: Math.trunc(missedAt / 1_000) }),
        order,
        ...(until !== undefined && { until }),
        ...(!isUnclear && !isBeingRead && { told: true }),
        ...(isRefused && { refused: true }),
        ...(fate !== 'open' && { fate }),
      }),
    ),
    tip: state.tipHeight,
  };
}

/** Throws a `FormatException` for anything but a whole state. Transactions that are damaged are left out. */
export function utxoStateFromJson(json: JsonObject, coinName: string): UtxoState {
  if (json.v !== version) {
    throw new FormatException(`unsupported ${coinName} state version`);
  }
  const record = new JsonRecord(json);
  const state = new UtxoState(record.text('account'), {
    receive: scriptsFrom(json, 'receive'),
    change: scriptsFrom(json, 'change'),
  });
  for (const [hash, status] of membersOf(json.statuses)) {
    state.statuses.set(hash, new JsonRecord({ status }).textOrNull('status'));
  }
  for (const [txid, raw] of membersOf(json.transactions)) {
    // Older signatures don't cover what a coin is worth: what a damaged one leaves out would go to the miners.
    if (hasDoubleHash(raw, txid)) {
      state.transactions.set(txid, raw);
    } else {
      AppLogger.e(`${coinName} transaction ${txid} is damaged`);
    }
  }
  for (const [hash, entries] of membersOf(json.histories)) {
    const history = jsonList(entries).map((entry) => {
      const listed = new JsonRecord(entry);
      return { txid: listed.text('tx'), height: listed.integer('height') };
    });
    state.histories.set(hash, history);
    if (!history.every(({ txid }) => state.transactions.has(txid))) {
      state.statuses.delete(hash); // So the next scan reads it anew.
    }
  }
  for (const [height, time] of membersOf(json.blockTimes)) {
    const block = new JsonRecord({ height: Number(height), time });
    state.blockTimes.set(block.integer('height'), block.integer('time'));
  }
  for (const [txid, time] of membersOf(json.firstSeen)) {
    state.firstSeen.set(txid, new JsonRecord({ time }).integer('time'));
  }
  for (const [txid, send] of membersOf(json.pending ?? {})) {
    const pending = new JsonRecord(send);
    const order = pending.textOrNull('order');
    const missed = pending.integerOrNull('missed');
    state.pendingSends.set(txid, {
      txId: txid,
      raw: pending.text('raw'),
      sentAt: pending.integer('sent') * 1_000,
      until: pending.integerOrNull('until') ?? undefined,
      missedAt: missed === null ? null : missed * 1_000,
      order: order ?? '', // Earlier versions had none.
      isUnclear: order !== null && pending.flagOrNull('told') !== true,
      isRefused: pending.flagOrNull('refused') ?? undefined,
      fate: pending.nameOrNull('fate', recordedFates) ?? 'open',
      landedAt: null,
    });
  }
  state.tipHeight = record.integer('tip');
  return state;
}

function scriptToJson({ index, address, script, scriptHash }: AddressScript): JsonObject {
  return { i: index, a: address, s: script, h: scriptHash };
}

function scriptsFrom(json: JsonObject, chain: KeyChain): AddressScript[] {
  return jsonList(json[chain]).map((entry, place) => {
    const script = new JsonRecord(entry);
    const index = script.integer('i');
    if (index !== place) {
      throw new FormatException(`the ${chain} scripts have a gap at ${place}`);
    }
    return {
      chain,
      index,
      address: script.text('a'),
      script: script.text('s'),
      scriptHash: script.text('h'),
    };
  });
}

function mapToJson<T>(map: ReadonlyMap<string, T>, toJson: (value: T) => unknown): JsonObject {
  return Object.fromEntries([...map].map(([name, value]) => [name, toJson(value)]));
}

function membersOf(json: unknown): [string, unknown][] {
  if (!isJsonObject(json)) {
    throw new FormatException('not a JSON object');
  }
  return Object.entries(json);
}

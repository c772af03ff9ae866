/*
 * Turns loose replies of the wallet's engine into plain objects for pages, with amounts as decimal
 * text. Balance replies go through `companionBalanceRows` first, and its rows feed the ZANO
 * balance, the asset list and the map of decimals. `companionTransactions` needs that map to scale
 * the amounts in the history. Nothing is kept between calls, and missing parts mostly become empty
 * text or ZANO's decimals instead of errors.
 */
import { zanoAssetId } from '#/core/assets/zano_asset_id';
import { CoinType } from '#/core/coins/coin_type';
import { isJsonObject, type JsonObject } from '#/core/utils/json_object';
import { asInt, firstMember, objectsOf, textOrEmpty } from '#/core/wallet/engine/engine_value';
import { isUnreadableZanoComment } from '#/core/wallet/zano/is_unreadable_zano_comment';
import { formatAtomicAmount } from './companion_amounts';

// What pages get of the wallet, in the form that web apps for Zano expect.

const { decimals: zanoDecimals } = CoinType.zano;

/** By asset id. */
type Decimals = ReadonlyMap<string, number>;

export function companionBalanceRows(info: JsonObject): readonly JsonObject[] {
  // The list inside `wi` wins, even when it is empty. The outer one counts only if there is no
  // inner one.
  const inner = isJsonObject(info.wi) ? info.wi.balances : null;
  return objectsOf(inner ?? info.balances);
}

export function zanoRowOf(rows: readonly JsonObject[]): JsonObject | null {
  return rows.find((row) => assetOf(row).asset_id === zanoAssetId) ?? null;
}

export function companionZanoBalance(rows: readonly JsonObject[]): string {
  // Without a ZANO row the total is undefined, which comes out as '0'.
  return formatAtomicAmount(zanoRowOf(rows)?.total, zanoDecimals);
}

/** ZANO comes first. */
export function companionAssets(rows: readonly JsonObject[]): readonly JsonObject[] {
  const assets = rows.flatMap((row) => {
    const { asset_id: id, decimal_point: told, full_name: name, ticker } = assetOf(row);
    if (typeof id !== 'string' || id === '') {
      return [];
    }
    // Only a missing value means ZANO's decimals. With 2 decimals, a total of 150 becomes '1.5'.
    const decimalPoint = told === undefined ? zanoDecimals : asInt(told);
    return {
      name: textOrEmpty(name),
      ticker: textOrEmpty(ticker),
      assetId: id,
      decimalPoint,
      balance: formatAtomicAmount(row.total, decimalPoint),
      unlockedBalance: formatAtomicAmount(firstMember(row, 'unlocked', 'unlocked_balance'), decimalPoint),
    };
  });
  const isZano = ({ assetId }: { assetId: string }) => assetId === zanoAssetId;
  // Two filters instead of a sort: the others stay in the order in which the engine told them.
  return [...assets.filter(isZano), ...assets.filter((asset) => !isZano(asset))];
}

/**
 * Assets without a numeric decimal point are left out, so amounts of them are later scaled with
 * ZANO's decimals. If an id comes twice, the later row wins.
 */
export function companionDecimalsByAsset(rows: readonly JsonObject[]): Decimals {
  return new Map(
    rows.map(assetOf).flatMap(({ asset_id: id, decimal_point: decimals }): [string, number][] => {
      return typeof id === 'string' && typeof decimals === 'number' ? [[id, Math.trunc(decimals)]] : [];
    }),
  );
}

export function companionTransactions(recent: JsonObject, decimals: Decimals): readonly JsonObject[] {
  return objectsOf(recent.transfers)
    .filter(({ is_service: isService }) => isService !== true)
    .map((transfer) => {
      // A height of 0 means that the transaction is not in a block yet, and `isConfirmed` rests on
      // this alone.
      const height = asInt(transfer.height);
      const comment = textOrEmpty(transfer.comment);
      return {
        isConfirmed: height !== 0,
        txHash: firstMember(transfer, 'tx_hash', 'txid', 'id') ?? '',
        blobSize: transfer.tx_blob_size,
        timestamp: transfer.timestamp,
        height,
        paymentId: paymentIdOf(transfer),
        comment: isUnreadableZanoComment(comment) ? '' : comment,
        fee: formatAtomicAmount(transfer.fee, zanoDecimals),
        addresses: transfer.remote_addresses,
        isInitiator: isInitiator(transfer),
        transfers: subtransfersOf(transfer).map(([paymentId, { amount, asset_id: id, is_income }]) => ({
          amount: formatAtomicAmount(amount, decimals.get(textOrEmpty(id)) ?? zanoDecimals),
          assetId: textOrEmpty(id),
          incoming: is_income === true,
          paymentId,
        })),
      };
    });
}

function assetOf({ asset_info: asset }: JsonObject): JsonObject {
  // The empty object lets callers take fields out of any row without a check.
  return isJsonObject(asset) ? asset : {};
}

function subtransfersOf({
  payment_id: paymentId,
  subtransfers,
  subtransfers_by_pid: groups,
}: JsonObject): readonly (readonly [paymentId: string, JsonObject])[] {
  // Transfers come in groups by payment id or as one flat list. The flat form is wrapped as a
  // single group, so both take the same path and each part is paired with the id of its group. A
  // list of groups wins even when it is empty.
  return (Array.isArray(groups) ? objectsOf(groups) : [{ payment_id: paymentId, subtransfers }]).flatMap(
    (group) =>
      objectsOf(group.subtransfers).map((transfer) => [textOrEmpty(group.payment_id), transfer] as const),
  );
}

function paymentIdOf({ payment_id: own, subtransfers_by_pid: groups }: JsonObject): string {
  const ids = new Set(objectsOf(groups).map(({ payment_id: id }) => id));
  ids.delete(undefined);
  // The id of the groups stands for the whole transaction only if they agree: 'ab' and a group
  // without an id give 'ab', but 'ab' and 'cd' give ''. The transaction's own id comes before
  // both.
  const [only] = ids.size === 1 ? ids : [];
  return textOrEmpty(own) || textOrEmpty(only);
}

/** Who has spent the first of its own coins has made the transaction. */
function isInitiator({ employed_entries: entries }: JsonObject): boolean {
  const spent = isJsonObject(entries) ? objectsOf(entries.spent) : [];
  // A missing index is ruled out before `asInt`, so it can't pass for 0.
  return spent.some(({ index }) => index !== undefined && asInt(index) === 0);
}

import { bytesToHex } from '@noble/hashes/utils.js';
import type { ZanoSpendingMethod } from '#/platform/engines/zano_calls';
import { zanoAssetId } from '../../assets/zano_asset_id';
import { sha256 } from '../../crypto/sha256';
import type { JsonObject } from '../../utils/json_object';
import { writeJson } from '../../utils/write_json';
import { asBigInt, objectsOf, textOrEmpty } from '../engine/engine_value';
import { largestShareOf } from '../payments/largest_share';
import { type PaymentTerms, type PaymentWish, wishOf } from '../payments/payment_under_way';

interface PaymentDescription {
  readonly wish: PaymentWish;
  readonly row: { readonly assetId: string; readonly amount: bigint };
}

/** A payment to the same payee is the same one whoever asks for it. Of all else only what is the same to the letter. */
export function describePayment(
  method: ZanoSpendingMethod,
  params: JsonObject,
  terms: PaymentTerms = {},
): PaymentDescription {
  const destinations = method === 'transfer' ? objectsOf(params.destinations) : [];
  const assets = new Set(destinations.map(({ asset_id: id }) => textOrEmpty(id) || zanoAssetId));
  const shares = destinations.map(({ address, amount }) => ({
    payee: textOrEmpty(address),
    amount: asBigInt(amount),
  }));
  const most = largestShareOf(shares);
  const [assetId, ...others] = assets;
  if (!most || assetId === undefined || others.length > 0) {
    const digest = bytesToHex(sha256(new TextEncoder().encode(writeJson(params))));
    return { wish: { order: `${digest} ${method}` }, row: { assetId: zanoAssetId, amount: 0n } };
  }
  const wish = wishOf({ ...terms, amount: most.amount, asset: { id: assetId }, destination: most.payee });
  return { wish, row: { assetId, amount: shares.reduce((sum, { amount }) => sum + amount, 0n) } };
}

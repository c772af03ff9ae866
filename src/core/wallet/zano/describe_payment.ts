import { bytesToHex } from '@noble/hashes/utils.js';
import type { ZanoSpendingMethod } from '#/platform/engines/zano_calls';
import { zanoAssetId } from '../../assets/zano_asset_id';
import { sha256 } from '../../crypto/sha256';
import type { JsonObject } from '../../utils/json_object';
import { writeJson } from '../../utils/write_json';
import { asBigInt, objectsOf, textOrEmpty } from '../engine/engine_value';
import { type PaymentTerms, type PaymentWish, wishOf } from '../payments/payment_under_way';

interface PaymentDescription {
  readonly wish: PaymentWish;
  readonly row: { readonly assetId: string; readonly amount: bigint };
}

/** A payment to one payee is the same one whoever asks for it. Of all else only what is the same to the letter. */
export function describePayment(
  method: ZanoSpendingMethod,
  params: JsonObject,
  terms: PaymentTerms = {},
): PaymentDescription {
  const [destination, ...others] = method === 'transfer' ? objectsOf(params.destinations) : [];
  if (!destination || others.length > 0) {
    const digest = bytesToHex(sha256(new TextEncoder().encode(writeJson(params))));
    return { wish: { order: `${digest} ${method}` }, row: { assetId: zanoAssetId, amount: 0n } };
  }
  const assetId = textOrEmpty(destination.asset_id) || zanoAssetId;
  const amount = asBigInt(destination.amount);
  const payee = textOrEmpty(destination.address);
  const wish = wishOf({ ...terms, amount, asset: { id: assetId }, destination: payee });
  return { wish, row: { assetId, amount } };
}

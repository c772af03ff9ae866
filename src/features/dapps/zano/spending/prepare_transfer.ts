/*
 * Prepares a transfer of one asset to one or more addresses. The page may name a single
 * destination or a list; both are brought into one list and checked entry by entry, and one bad
 * entry refuses the whole transfer. The parsed atomic amounts then feed the sheet and the engine
 * call alike. The mixin is read before the yes, so `run` adds no lookup of its own.
 */
import { zanoAssetId } from '#/core/assets/zano_asset_id';
import { AppException } from '#/core/error/exceptions';
import { ZanoProtocol } from '#/core/money/coin_protocol';
import { isJsonObject } from '#/core/utils/json_object';
import { textOrEmpty } from '#/core/wallet/engine/engine_value';
import { engineAmount } from '#/core/wallet/zano/engine_amount';
import { parseDecimalAmount } from '../companion_amounts';
import { CompanionRefusal } from '../companion_refusal';
import { amountLineOf, describeCompanionAsset } from './companion_asset';
import type { PrepareOrder } from './companion_order';
import { mixinFor } from './mixin_for';
import { payeeOf } from './payee_of';
import { networkFeeLine } from './zano_amounts';

/** No transaction holds more, and nobody reads so many. */
const mostDestinations = 2_000;
/**
 * Used both for a list that is too long here and for an engine error that says the same.
 */
const tooMany = 'Too many transfer outputs';
const failure = 'An error occurred while sending transfer';

export const prepareTransfer: PrepareOrder = async (request, { gateway, wallet }) => {
  // A missing or empty id means the native asset.
  const assetId = textOrEmpty(request.assetId) || zanoAssetId;
  const asset = await describeCompanionAsset(gateway, assetId);
  if (!asset) {
    throw new CompanionRefusal('Failed to fetch asset');
  }
  const single = textOrEmpty(request.destination);
  // A single destination wins: if the page sends both forms, the list is not looked at.
  const wanted = single ? [{ address: single, amount: request.amount }] : request.destinations;
  if (!Array.isArray(wanted) || wanted.length === 0) {
    throw new CompanionRefusal('Invalid destination(s)');
  }
  // Stands before the loop, so an overlong list is refused without parsing its entries. Exactly
  // 2,000 entries still pass.
  if (wanted.length > mostDestinations) {
    throw new CompanionRefusal(tooMany);
  }
  const destinations = wanted.map((destination: unknown) => {
    const address = isJsonObject(destination) ? textOrEmpty(destination.address) : '';
    if (!isJsonObject(destination) || address === '') {
      throw new CompanionRefusal('Invalid destination(s)');
    }
    const atomic = parseDecimalAmount(destination.amount, asset.decimals);
    if (atomic === null) {
      throw new CompanionRefusal('Invalid decimal amount(s)');
    }
    return { address, atomic };
  });
  // `payeeOf` throws for a gateway address, so one such entry refuses the whole list.
  const payees = destinations.map(({ address, atomic }) => payeeOf(address, amountLineOf(atomic, asset)));
  // Summed as bigint in atomic units, so nothing is rounded: 150n and 250n give 400n. It is shown
  // only when there are several payees.
  const total = destinations.reduce((sum, { atomic }) => sum + atomic, 0n);
  const comment = textOrEmpty(request.comment) || null;
  const mixin = await mixinFor(wallet);
  return {
    spending: {
      kind: 'transfer',
      destinations: payees,
      total: payees.length > 1 ? amountLineOf(total, asset) : null,
      fee: networkFeeLine,
      comment,
    },
    // Async, so that an error thrown while the amounts are converted also arrives as a rejected
    // promise.
    run: async () =>
      wallet.invokeRaw('transfer', {
        destinations: destinations.map(({ address, atomic }) => ({
          address,
          amount: engineAmount(atomic, 'amount'),
          asset_id: assetId,
        })),
        fee: ZanoProtocol.feeAtomic,
        mixin,
        ...(comment !== null && { comment }),
      }),
    // The engine names the transaction `tx_hash` here, while a burn gives `tx_id`.
    txId: ({ tx_hash: txId }) => txId,
    failure: transferErrorMessage,
  };
};

/**
 * Needs both a word of excess and a word for outputs: "Too many outputs" gives the special text,
 * "Maximum fee exceeded" the general one.
 */
function transferErrorMessage(error: unknown): string {
  const text = (error instanceof AppException ? error.message : `${error}`).toLowerCase();
  const isTooMany = /too many|too_many|maximum/.test(text) && /output|destination/.test(text);
  return isTooMany ? tooMany : failure;
}

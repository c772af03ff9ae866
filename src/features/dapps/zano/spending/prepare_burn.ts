/*
 * Prepares the burning of an asset, with an optional payment in the native coin to one address.
 * Both amounts are parsed to atomic units before the yes, and the same values feed the lines of
 * the sheet and the engine call in `run`. A page that names no known asset, or an amount that
 * cannot be parsed, is refused with the text that a failed burn gives too.
 */
import { CoinType } from '#/core/coins/coin_type';
import { ZanoProtocol } from '#/core/money/coin_protocol';
import { writeJson } from '#/core/utils/write_json';
import { textOrEmpty } from '#/core/wallet/engine/engine_value';
import { engineAmount } from '#/core/wallet/zano/engine_amount';
import { parseDecimalAmount } from '../companion_amounts';
import { CompanionRefusal } from '../companion_refusal';
import { amountLineOf, describeCompanionAsset } from './companion_asset';
import type { PrepareOrder } from './companion_order';
import { mixinFor } from './mixin_for';
import { payeeOf } from './payee_of';
import { networkFeeLine, zanoLine } from './zano_amounts';

const failure = 'Failed to burn asset';

export const prepareBurn: PrepareOrder = async (request, { gateway, wallet }) => {
  const asset = await describeCompanionAsset(gateway, textOrEmpty(request.assetId));
  const burnt = asset && parseDecimalAmount(request.burnAmount, asset.decimals);
  // An absent amount counts as '0', but one that cannot be parsed refuses the burn even if no
  // payee is named.
  const native = parseDecimalAmount(request.nativeAmount ?? '0', CoinType.zano.decimals);
  if (!asset || burnt === null || native === null) {
    throw new CompanionRefusal(failure);
  }
  const payee = textOrEmpty(request.pointTxToAddress);
  // Without a payee the native amount is dropped in both places: no payment is shown, and `run`
  // sends 0n whatever the page asked for.
  const payment = payee === '' ? null : payeeOf(payee, zanoLine(native));
  const entries = Array.isArray(request.serviceEntries) ? request.serviceEntries : [];
  const mixin = await mixinFor(wallet);
  return {
    spending: {
      kind: 'burn',
      amount: amountLineOf(burnt, asset),
      payment,
      fee: networkFeeLine,
      entries: entries.length === 0 ? null : writeJson(entries),
    },
    run: async () =>
      wallet.invokeRaw('burn_asset', {
        fee: ZanoProtocol.feeAtomic,
        mixin,
        service_entries_permanent: true,
        asset_id: asset.id,
        burn_amount: engineAmount(burnt, 'amount'),
        service_entries: entries,
        ...(payee !== '' && { point_tx_to_address: payee }),
        native_amount: payee === '' ? 0n : engineAmount(native, 'amount'),
      }),
    txId: ({ tx_id: txId }) => txId,
    failure,
  };
};

import type { JsonObject } from '#/core/utils/json_object';
import { EngineRefusal } from '../../engine_refusal';
import type { PracticeWallet } from '../practice_wallet';
import { addressIn, assetAmountIn, feeIn, objectsIn, textIn } from '../read_params';

const mostDestinations = 255;

export async function draftTransfer(wallet: PracticeWallet, params: JsonObject) {
  const destinations = objectsIn(params, 'destinations');
  if (destinations.length > mostDestinations) {
    throw new EngineRefusal(`too many transfer outputs, the maximum is ${mostDestinations}`);
  }
  const outputs = destinations.map((destination) => ({
    owner: addressIn(destination, 'address'),
    ...assetAmountIn(destination),
  }));
  if (outputs.length === 0 || outputs.some(({ amount }) => amount === 0n)) {
    throw new EngineRefusal('there is nothing to transfer');
  }
  return wallet.draft({
    outputs,
    fee: feeIn(params),
    comment: textIn(params, 'comment'),
    paymentId: textIn(params, 'payment_id'),
    showsPayer: params.push_payer === true,
    showsReceivers: params.hide_receiver !== true,
  });
}

/*
 * Drafts a payment to one or more addresses. Everything is checked before the wallet is asked for
 * a draft, so one bad destination refuses the whole transfer.
 */
import type { JsonObject } from '#/core/utils/json_object';
import { EngineRefusal } from '../../engine_refusal';
import type { PracticeWallet } from '../practice_wallet';
import { assetAmountIn, feeIn, objectsIn, payeeIn, textIn } from '../read_params';

const mostDestinations = 255;

export async function draftTransfer(wallet: PracticeWallet, params: JsonObject) {
  const destinations = objectsIn(params, 'destinations');
  if (destinations.length > mostDestinations) {
    throw new EngineRefusal(`too many transfer outputs, the maximum is ${mostDestinations}`);
  }
  // An address can carry a payment id besides the owner, so the payees are kept for both uses.
  const payees = destinations.map((destination) => payeeIn(destination, 'address'));
  const outputs = destinations.map((destination, index) => ({
    owner: payees[index]?.owner ?? '',
    ...assetAmountIn(destination),
  }));
  // The set merges equal ids, so the same one in the parameters and in an address is fine. Two
  // different ones leave something in `others`.
  const [paymentId = '', ...others] = new Set(
    [textIn(params, 'payment_id'), ...payees.map((payee) => payee.paymentId)].filter((id) => id !== ''),
  );
  if (others.length > 0) {
    throw new EngineRefusal('a transaction can have one payment id only');
  }
  if (outputs.length === 0 || outputs.some(({ amount }) => amount === 0n)) {
    throw new EngineRefusal('there is nothing to transfer');
  }
  return wallet.draft({
    outputs,
    fee: feeIn(params),
    comment: textIn(params, 'comment'),
    paymentId,
    showsPayer: params.push_payer === true,
    showsReceivers: params.hide_receiver !== true,
  });
}

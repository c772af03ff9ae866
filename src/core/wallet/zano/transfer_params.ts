import type { JsonObject } from '../../utils/json_object';
import { ZanoSendOptions } from '../chain_send_options';
import type { TransferOrder } from '../wallet_capabilities';
import { engineAmount } from './engine_amount';

/** The params of "transfer". */
export function buildTransferParams({
  amount,
  assetId,
  comment,
  destination,
  fee,
}: Omit<TransferOrder, 'options'>): JsonObject {
  const { mixin, paymentId, hideReceiver, pushPayer } = new ZanoSendOptions();
  return {
    destinations: [{ amount: engineAmount(amount, 'amount'), address: destination, asset_id: assetId }],
    fee: engineAmount(fee, 'fee'),
    mixin,
    payment_id: paymentId,
    hide_receiver: hideReceiver,
    push_payer: pushPayer,
    ...(comment !== '' && { comment }),
  };
}

/** Whether the funds can't be spent because they came before the network's fourth hard fork. */
export function isPreHf4OutputsRefusal(message: string): boolean {
  return message.includes('Daemon ') && / bare (output|candidate)/.test(message);
}

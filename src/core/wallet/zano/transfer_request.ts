import { BroadcastUncertainException } from '../../error/transaction_errors';
import type { JsonObject } from '../../utils/json_object';
import { ZanoSendOptions } from '../chain_send_options';
import type { TransferOrder } from '../wallet_capabilities';
import { engineAmount } from './engine_amount';
import { firstMember } from './engine_value';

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

/** Gives the transaction's hash. Without one the payment may be on its way all the same. */
export function parseTransferResult(reply: JsonObject): string {
  const hash = firstMember(reply, 'tx_hash', 'tx_id', 'txid');
  if (typeof hash !== 'string' || hash === '') {
    throw new BroadcastUncertainException('transfer did not return a tx hash');
  }
  return hash;
}

/** Whether the funds can't be spent because they came before the network's fourth hard fork. */
export function isPreHf4OutputsRefusal(message: string): boolean {
  return message.includes('Daemon ') && / bare (output|candidate)/.test(message);
}

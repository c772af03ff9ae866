import { nativeAsset } from '#/core/assets/native_asset';
import { CoinType } from '#/core/coins/coin_type';
import { orderOf } from '#/core/wallet/payments/payment_under_way';
import type { TronLocalRow } from '#/core/wallet/tron/tron_sends';
import type { TronTxIntent } from './tron_tx_intent';

/** What only pays somebody is the same order as a payment that the user makes without any page. Empty for all others. */
export function tronPaymentIn(intent: TronTxIntent): string {
  const isToken = intent.kind === 'tokenTransfer';
  const asset = isToken ? intent.token : nativeAsset(CoinType.tron);
  return asset && (isToken || intent.kind === 'trxTransfer')
    ? orderOf({ amount: intent.amount, asset, destination: intent.to })
    : '';
}

/** What the activity shows until the history has the transaction. */
export function tronDappHistoryRow(intent: TronTxIntent, wallet: string): TronLocalRow {
  const row: TronLocalRow = {
    amount: 0n,
    assetId: nativeAsset(CoinType.tron).id,
    purpose: null,
    toSelf: false,
  };
  switch (intent.kind) {
    case 'trxTransfer':
      return { ...row, amount: intent.amount };
    case 'trc10Transfer':
      return row;
    case 'tokenTransfer':
      return intent.token
        ? { ...row, amount: intent.amount, assetId: intent.token.id, toSelf: intent.to === wallet }
        : { ...row, purpose: 'contractCall' };
    case 'tokenApprove':
      return { ...row, purpose: 'approval' };
    case 'contractCall':
      return intent.callValue > 0n
        ? { ...row, amount: intent.callValue }
        : { ...row, purpose: 'contractCall' };
  }
}
